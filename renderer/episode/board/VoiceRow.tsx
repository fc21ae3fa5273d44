import { useEffect, useState } from "react";
import type { Character } from "../../../shared/records.ts";
import { lineText } from "../../../shared/shots/freshness.ts";
import { useWords } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { DOT_SEPARATOR } from "../../ui/dots.ts";
import { keepFocus } from "../../ui/focus.ts";
import { PlayIcon } from "../../ui/icons.ts";
import { Poster } from "../../ui/Poster.tsx";
import { Press } from "../../ui/Press.tsx";
import { itemShotId } from "../rules/steps.ts";
import type { StepProps } from "../stepProps.ts";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import type { BoardActs } from "./boardView.ts";
import { hear } from "./hearing.ts";
import { ReadPress } from "./ReadPress.tsx";
import { readView } from "./readView.ts";
import { VoicePicker } from "./VoicePicker.tsx";
import { type WishToHear, wishedRead, wishToHear } from "./wishToHear.ts";
import "./VoiceRow.css";

/** Somebody who speaks: their voice, and how it reads their first line. */
export function VoiceRow({
  data,
  character,
  item,
  edits,
  acts,
}: StepProps & {
  character: Character;
  /** Their first line. None without a voice. */
  item: WorkItem | undefined;
  acts: BoardActs;
}) {
  const t = useWords();
  const { catalog, shots, writable } = data;
  const { id, name, images } = character;
  const lines = shots.filter((shot) => shot.line?.characterId === id && lineText(shot));
  return (
    <li ref={keepFocus} tabIndex={-1} className="voiceRow">
      <Poster path={images[0]} />
      <div className="voiceRow-name">
        <h3>{name}</h3>
        <p>
          <span>{DOT_SEPARATOR}</span>
          {t("episode:board.lines", { count: lines.length })}
        </p>
      </div>
      {item && (
        <FirstLine
          key={item.key}
          data={data}
          item={item}
          acts={acts}
          label={t("episode:board.hearOf", { name })}
        />
      )}
      <VoicePicker
        character={character}
        catalog={catalog}
        writable={writable}
        onPick={(voice) => void edits.act({ type: "setVoice", characterId: id, voice })}
      />
    </li>
  );
}

function FirstLine({
  data,
  item,
  acts,
  label,
}: Pick<StepProps, "data"> & { item: WorkItem; acts: BoardActs; label: string }) {
  const t = useWords();
  const slot = readView(data, itemShotId(item));
  const { shown, running } = slot;

  const [wish, setWish] = useState<WishToHear>();
  useEffect(() => {
    const came = wish && wishedRead(wish, slot);
    if (!came || came === "waits") return;
    setWish(undefined);
    if (came !== "over") hear(came.play);
  }, [wish, slot]);
  async function follow(sent: Promise<boolean>): Promise<void> {
    const asked = wishToHear(slot);
    setWish(asked);
    const isSent = await sent;
    const next = isSent ? { ...asked, sent: true } : undefined;
    setWish((now) => (now === asked ? next : now));
  }

  if (running) return <RunningTakeStatus take={running} />;
  if (shown && !item.outOfDate) {
    return (
      <Press small aria-label={label} onClick={() => hear(shown)}>
        <PlayIcon />
        {t("episode:board.hear")}
      </Press>
    );
  }
  if (!data.writable || item.running) return null;
  return (
    <ReadPress item={item} acts={acts} label={label} onSent={follow}>
      {t("episode:board.hear")}
    </ReadPress>
  );
}
