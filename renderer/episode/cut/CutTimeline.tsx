/*
 * Draws the cut to scale: a ruler, then lanes for the pictures, the lines and the music, and a
 * playhead over them while there is a transport. All positions come from the layout in seconds and
 * are turned into shares of the total length, while the measured width of the ruler decides which
 * texts have room. Presses and arrow keys report a shot through onGo, and the selection comes back
 * from the shared store. Dragging on the ruler goes straight to the transport.
 */
import {
  type ComponentProps,
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  useId,
  useRef,
} from "react";
import { lineText } from "../../../shared/shots/freshness.ts";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { keyOf } from "../../ui/keys.ts";
import { formatNumber } from "../../ui/money.ts";
import { Poster } from "../../ui/Poster.tsx";
import type { CutLayout, PictureBlock } from "../rules/cutLayout.ts";
import { musicStatus } from "../rules/musicStatus.ts";
import { formatSeconds } from "../rules/seconds.ts";
import type { EpisodeData } from "../state/data.ts";
import { stepInList, useShotSelection } from "../state/selection.ts";
import type { Transport } from "../ui/VideoPlayer.tsx";
import { Playhead } from "./Playhead.tsx";
import { rulerMarks, showsSeconds } from "./ruler.ts";
import { useElementWidth } from "./useElementWidth.ts";
import "./CutTimeline.css";

/** What a text needs, in pixels: its figures, and air around them. */
const FIGURE = 7.3;
const AIR = 10;
/**
 * An estimate from the number of characters, without measuring: "1.5 s" has five, so it needs 5 ×
 * 7.3 + 10 = 46.5 px.
 */
const fits = (text: string, width: number): boolean => width >= text.length * FIGURE + AIR;

/**
 * A block narrower than this shows no number. Its name still tells it to a screen reader and in
 * the tooltip.
 */
const SLATE_WIDTH = 24;
/**
 * A line narrower than this shows no text, and its tooltip has the words.
 */
const LINE_WIDTH = 48;

/** The cut from its start to its end: its shots, its lines and its music. */
export function CutTimeline({
  data: { production, shots, state },
  layout,
  transport,
  onGo,
}: {
  data: EpisodeData;
  layout: CutLayout;
  /** None while no current movie plays. */
  transport: Transport | undefined;
  onGo(shotId: string | undefined): void;
}) {
  const t = useWords();
  const { shotId } = useShotSelection();
  const [ruler, width] = useElementWidth<HTMLDivElement>();
  const lane = useRef<HTMLFieldSetElement>(null);
  const { picture, dialogue, card, music, lengthSec } = layout;
  // An empty cut has a length of 0, which would make the divisions below come out as NaN.
  const totalSec = lengthSec || 1;
  // Pixels serve only to decide what fits. The blocks themselves are placed in percent and so
  // follow a resize by themselves.
  const px = (sec: number): number => (sec / totalSec) * width;
  // In a cut of 4.5 s, a shot from 1.5 s that lasts 1.5 s gets a left and a width of 33.3% each.
  const place = (startSec: number, sec: number): CSSProperties => ({
    left: `${(100 * startSec) / totalSec}%`,
    width: `${(100 * sec) / totalSec}%`,
  });

  function onKeyDown(event: KeyboardEvent): void {
    const key = keyOf(event);
    // Escape is used up only when there is a shot to let go. Otherwise it is left to whatever else
    // listens for it.
    if (key === "Escape" && shotId !== undefined) {
      event.preventDefault();
      onGo(undefined);
    }
    if (key !== "ArrowRight" && key !== "ArrowLeft") return;
    event.preventDefault();
    const ids = picture.map((block) => block.shotId);
    const next = stepInList(ids, shotId, key === "ArrowRight" ? 1 : -1);
    // Nothing happens where the step leads nowhere or stays on the same shot.
    if (next === undefined || next === shotId) return;
    onGo(next);
    // The blocks are the lane's first children, in the order of the layout, and the card comes
    // after them. So a place among the ids is also a place among the children.
    const block = lane.current?.children[ids.indexOf(next)];
    // The focus goes along with the selection, so that the next arrow key is heard here again, and
    // the page doesn't jump for it.
    if (block instanceof HTMLElement) block.focus({ preventScroll: true });
  }

  const lines = new Map(shots.map((shot) => [shot.id, lineText(shot)]));
  // An empty path counts as no music, just like a missing one, and the lane then says so.
  const status = production.sound?.music ? musicStatus(production, state.generations) : undefined;
  return (
    <section className="cutTimeline" aria-label={t("episode:cut.timeline")} onKeyDown={onKeyDown}>
      <div
        ref={ruler}
        className={joinClasses("cutTimeline-ruler", transport && "cutTimeline-scrubs")}
        aria-hidden
        {...(transport && scrubbing(transport, totalSec))}
        style={
          showsSeconds(lengthSec, width) ? { backgroundSize: `${100 / lengthSec}% 4px` } : undefined
        }
      >
        {rulerMarks(lengthSec, width).map(({ sec, label }) => (
          <span key={sec} style={{ left: place(sec, 0).left }}>
            {label}
          </span>
        ))}
      </div>

      <Lane name={t("episode:cut.lanePicture")} ref={lane}>
        {picture.map((block) => (
          <ShotPress
            key={block.shotId}
            block={block}
            width={px(block.lengthSec)}
            style={place(block.startSec, block.lengthSec)}
            line={lines.get(block.shotId)}
            selected={block.shotId === shotId}
            onPress={() => onGo(block.shotId === shotId ? undefined : block.shotId)}
          />
        ))}
        {card && (
          <Card
            width={px(card.lengthSec)}
            sec={card.lengthSec}
            style={place(card.startSec, card.lengthSec)}
          />
        )}
      </Lane>

      <Lane name={t("episode:cut.laneDialogue")}>
        {dialogue.map(({ shotId: of, n, startSec, lengthSec: sec, text }) => (
          <span
            key={of}
            className={joinClasses("cutTimeline-words", of === shotId && "cutTimeline-held")}
            style={place(startSec, sec)}
            title={t("episode:cut.readLabel", { n, text })}
            aria-hidden
          >
            {px(sec) >= LINE_WIDTH && text}
          </span>
        ))}
      </Lane>

      <Lane name={t("episode:cut.laneMusic")}>
        {status ? (
          music.map(([from, to]) => (
            <span key={from} className="cutTimeline-words" style={place(from, to - from)}>
              {status.own ? t("episode:cut.musicOwnLane") : status.by}
            </span>
          ))
        ) : (
          <span className="cutTimeline-silence">{t("episode:cut.noMusic")}</span>
        )}
      </Lane>

      {transport && (
        <div className="cutTimeline-over">
          <Playhead transport={transport} totalSec={totalSec} />
        </div>
      )}
    </section>
  );
}

/**
 * The ref arrives among the attributes and ends up on the fieldset, whose children the arrow keys
 * step through. The name stands outside the fieldset, so an id ties the two together.
 */
function Lane({ name, ...attributes }: ComponentProps<"fieldset"> & { name: string }) {
  const nameId = useId();
  return (
    <>
      <span className="cutTimeline-name" id={nameId}>
        {name}
      </span>
      <fieldset {...attributes} className="cutTimeline-lane" aria-labelledby={nameId} />
    </>
  );
}

/**
 * The width decides which texts are drawn, and the style places the block.
 */
interface BlockProps {
  /** In pixels. */
  width: number;
  style: CSSProperties;
}

function ShotPress({
  block: { n, lengthSec, clip, poster },
  width,
  style,
  line,
  selected,
  onPress,
}: BlockProps & {
  block: PictureBlock;
  line: string | undefined;
  selected: boolean;
  onPress(): void;
}) {
  const t = useWords();
  const sec = formatSeconds(lengthSec);
  // Stays undefined for a clip at its own speed, and picks the wording of both the name and the
  // visible length.
  const rate = clip?.fast && formatNumber(clip.fast.rate);
  const name = rate
    ? t("episode:cut.blockLabelFast", { n, sec, rate })
    : t("episode:cut.blockLabel", { n, sec });
  const length = rate
    ? t("episode:cut.blockFast", { sec, rate })
    : t("episode:units.sec", { n: sec });
  return (
    <button
      type="button"
      className="cutTimeline-block"
      style={style}
      aria-label={name}
      title={name}
      aria-description={line || undefined}
      aria-pressed={selected}
      onClick={onPress}
    >
      <Poster path={poster} />
      {width >= SLATE_WIDTH && <b>{n}</b>}
      {fits(length, width) && <small>{length}</small>}
    </button>
  );
}

function Card({ sec: lengthSec, width, style }: BlockProps & { sec: number }) {
  const t = useWords();
  const sec = formatSeconds(lengthSec);
  const name = t("episode:cut.cardLabel", { sec });
  // In order of preference: the first name that fits is drawn, and none if the card is too narrow
  // for either.
  const names = [t("episode:cut.nowCard"), t("episode:cut.cardShort")];
  const length = t("episode:units.sec", { n: sec });
  return (
    <span className="cutTimeline-block" role="img" aria-label={name} title={name} style={style}>
      <b>{names.find((one) => fits(one, width - 10))}</b>
      {fits(length, width) && <small>{length}</small>}
    </span>
  );
}

/** The movie follows the pointer along the ruler. */
function scrubbing({ pause, seek }: Transport, totalSec: number) {
  // The pointer's place is held within the ruler, so a drag past an end stays at that end. On a
  // ruler of 300 px and a cut of 4.5 s, 100 px from the left is 1.5 s. A ruler without width gives
  // 0 instead of a division by zero.
  function follow({ currentTarget, clientX }: PointerEvent): void {
    const { left, width } = currentTarget.getBoundingClientRect();
    seek((Math.max(0, Math.min(clientX - left, width)) / (width || 1)) * totalSec);
  }
  return {
    onPointerDown(event: PointerEvent) {
      if (event.button !== 0) return;
      // With the capture, moves keep coming to the ruler when the pointer slips off it.
      event.currentTarget.setPointerCapture(event.pointerId);
      // A playing movie would run on from each place that the pointer asks for.
      pause();
      follow(event);
    },
    onPointerMove(event: PointerEvent) {
      // Holding the capture is what tells a drag from a mere hover. The browser ends it when the
      // button is let go, so no handler is needed for that.
      if (event.currentTarget.hasPointerCapture(event.pointerId)) follow(event);
    },
  };
}
