/*
 * Reads one month's message through the bridge and draws it inside the dialog that the counts
 * sheets share. `useMessage` gives undefined while main is being asked, then either the message or
 * the words of a refusal. The sheets pass that reading on to `CountsFrame`, which puts their own
 * words above the bytes and their presses in the footer.
 */
import { type ReactNode, useEffect, useId, useState } from "react";
import type { MonthMessage } from "../../../shared/counts.ts";
import { type CountsSheet, countsShowButton } from "../../app/counts.ts";
import { useWords } from "../../app/words.ts";
import { Dialog } from "../../ui/Dialog.tsx";
import { tidyDots } from "../../ui/dots.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import "./CountsFrame.css";

/** What every counts sheet shows: a month's message, byte for byte as it leaves. */

/** Null when this version sends nothing. */
type Reading = { message: MonthMessage | null } | { refused: string };

/** Of a month that waits or left, by its id; without one, of this month. */
export function useMessage(id?: string): Reading | undefined {
  const [reading, setReading] = useState<Reading>();
  useEffect(() => {
    // The cleanup sets this to false when the sheet goes or `id` changes, so a late answer is
    // dropped and can't replace the reading of a newer id.
    let isOpen = true;
    const read = (next: Reading) => {
      if (isOpen) setReading(next);
    };
    const asked = id === undefined ? mivo.statsPreview() : mivo.statsBytes(id);
    // A rejection becomes a reading as well; without that the sheet would say it is reading for
    // good.
    asked.then(
      (message) => read({ message }),
      (error) => read({ refused: bridgeErrorText(error) }),
    );
    return () => {
      isOpen = false;
    };
  }, [id]);
  return reading;
}

/**
 * Null stands alike for bytes still being read, a refusal and a month without a message. The
 * sheets that send or turn on hold back their press on it.
 */
export const messageIn = (reading: Reading | undefined): MonthMessage | null =>
  reading && "message" in reading ? reading.message : null;

interface CountsFrameProps {
  kind: CountsSheet["kind"];
  title: string;
  reading: Reading | undefined;
  children: ReactNode;
  /** Below the bytes. */
  note?: string;
  footer: ReactNode;
  onClose: () => void;
}

export function CountsFrame({
  kind,
  title,
  reading,
  children,
  note,
  footer,
  onClose,
}: CountsFrameProps) {
  const t = useWords();
  const id = useId();
  const bytes = useId();
  return (
    <Dialog
      className="countsFrame"
      labelledBy={id}
      onCancel={onClose}
      restore={countsShowButton}
      data-counts-sheet={kind}
    >
      <header>
        <h2 id={id}>{tidyDots(title)}</h2>
      </header>
      <div>
        {children}
        <h3 id={bytes}>{t("connections:counts.sheet.bytes")}</h3>
        <Bytes reading={reading} labelledBy={bytes} />
        {note && <p>{note}</p>}
      </div>
      <footer>{footer}</footer>
    </Dialog>
  );
}

function Bytes({ reading, labelledBy }: { reading: Reading | undefined; labelledBy: string }) {
  const t = useWords();
  // The order matters: `in` throws on undefined, and `message` can be read only once `refused` is
  // ruled out.
  if (!reading) return <p role="status">{t("connections:counts.sheet.reading")}</p>;
  if ("refused" in reading)
    return (
      <p role="alert" data-counts-refused>
        {reading.refused}
      </p>
    );
  if (!reading.message) return <p role="alert">{t("connections:counts.sheet.none")}</p>;
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll it.
    <section aria-labelledby={labelledBy} tabIndex={0} data-counts-bytes>
      <pre>{reading.message.body}</pre>
    </section>
  );
}
