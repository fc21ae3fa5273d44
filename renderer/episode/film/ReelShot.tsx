/*
 * Draws a shot's frame with its picture and slate, and a caption that follows from its state.
 * captionOf turns the state into a mark for the eye, words for a screen reader and a tone, which
 * ends up in a class name. The caption's id comes from outside, so that the press around it can
 * refer to it. Through memo, a parent's render is passed over while the props are the same, so a
 * parent that builds new objects for them loses that gain.
 */
import { memo, type ReactNode } from "react";
import type { Take } from "../../../shared/records.ts";
import { type Translate, useWords } from "../../app/words.ts";
import { Alive } from "../../ui/Alive.tsx";
import { CHECK_MARK } from "../../ui/checkMark.tsx";
import { joinClasses } from "../../ui/classes.ts";
import { ElapsedClock } from "../../ui/ElapsedClock.tsx";
import { AgainIcon, CloseIcon } from "../../ui/icons.ts";
import { formatUsdUp } from "../../ui/money.ts";
import { NewDot } from "../../ui/NewDot.tsx";
import { Poster } from "../../ui/Poster.tsx";
import type { FilmShotState } from "../rules/filmState.ts";
import { Slate } from "../ui/Slate.tsx";
import { madeSince, phaseWord } from "../ui/takeWords.ts";
import "./ReelShot.css";

/**
 * Goes to captionOf whole except for captionId, which only the markup needs.
 */
interface ReelShotProps {
  n: number;
  state: FilmShotState;
  path: string | undefined;
  running: Take | undefined;
  usd: number | null;
  /** Its chosen clip was not watched yet. */
  isNew: boolean;
  /** Its caption describes the press around it. */
  captionId: string;
}

/** There is no clip of them yet to look at. */
const DIMMED: ReadonlySet<FilmShotState> = new Set([
  "running",
  "notFilmed",
  "failed",
  "uncertain",
  "voiceFirst",
]);

/** A shot in the reel: its picture, and a mark of how it stands. */
export const ReelShot = memo(function ReelShot({ captionId, ...shot }: ReelShotProps) {
  const t = useWords();
  const { n, state, path, running } = shot;
  // Gets the shot's props without the caption's id, which has no part in the wording.
  const { mark, words, tone } = captionOf(t, shot);
  // The state has the say, not the take: a shot in another state shows no clock even if a running
  // take is passed along.
  const since = state === "running" && running && madeSince(running, Date.now());
  return (
    <>
      <span
        className={joinClasses(
          "reelShot-frame",
          DIMMED.has(state) && "reelShot-dim",
          state === "failed" && "reelShot-failed",
        )}
      >
        {path && <Poster path={path} />}
        <Slate n={n} />
        {since && (
          <span className="reelShot-clock">
            <Alive />
            <ElapsedClock since={since} />
          </span>
        )}
      </span>
      <span className={joinClasses("reelShot-caption", tone && `reelShot-${tone}`)} id={captionId}>
        <span aria-hidden>{mark}</span>
        <span className="unseen">{words}</span>
      </span>
    </>
  );
});

/**
 * The mark is hidden from screen readers and the words are hidden from view, so the words have to
 * tell the whole state by themselves.
 */
interface Caption {
  mark: ReactNode;
  /** What the mark says. */
  words: string;
  /**
   * Becomes the class reelShot-now, reelShot-faint and so on, so a new tone needs its style as
   * well. A watched, chosen clip has none.
   */
  tone?: "now" | "faint" | "caution" | "danger" | "price";
}

function captionOf(
  t: Translate,
  { state, running, usd, isNew }: Omit<ReelShotProps, "captionId">,
): Caption {
  // There is no default, so a state added to the type needs a case here to get a caption.
  switch (state) {
    case "chosen":
      // The mark is an array here, which is why the dot carries a key.
      return isNew
        ? {
            mark: [<NewDot key="dot" />, t("episode:film.reelNewMark")],
            words: t("episode:film.reelNew"),
            tone: "now",
          }
        : { mark: CHECK_MARK, words: t("episode:film.reelChosen") };
    case "held":
      return { mark: t("episode:film.reelHeld"), words: t("episode:film.held"), tone: "faint" };
    case "running": {
      const mark = t("episode:film.reelRunning");
      // The phase is that of the moment of rendering. Without a running take, or a word for its
      // phase, the words fall back to the mark's own.
      return { mark, words: (running && phaseWord(running, Date.now())) ?? mark, tone: "now" };
    }
    case "outOfDate":
      return { mark: <AgainIcon />, words: t("episode:film.reelOutOfDate"), tone: "caution" };
    case "failed":
      return { mark: <CloseIcon />, words: t("episode:film.reelFailed"), tone: "danger" };
    case "uncertain":
      return { mark: "?", words: t("episode:film.reelUncertain"), tone: "caution" };
    case "noPicture":
      return { mark: "—", words: t("episode:film.noPicture"), tone: "faint" };
    case "voiceFirst":
      return {
        mark: t("episode:film.reelVoice"),
        words: t("episode:film.voiceFirst"),
        tone: "caution",
      };
    case "notFilmed": {
      // A price of null means unknown, not free. The words then say that there is no price, while
      // the mark is left to formatUsdUp.
      const price = formatUsdUp(usd);
      const told = usd === null ? t("episode:money.noPrice") : price;
      return { mark: price, words: t("episode:film.reelNotFilmed", { usd: told }), tone: "price" };
    }
  }
}
