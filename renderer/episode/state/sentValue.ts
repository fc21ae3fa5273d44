import { useRef, useState } from "react";

/** A recorded value as its control shows it: what was sent last stands there until it is written, or refused. */
export function useSentValue<Value extends number>(
  recorded: Value,
  /** Rejects where the value was not written. */
  write: (value: Value) => Promise<unknown>,
): [shown: Value, send: (value: Value) => Promise<void>] {
  const [sent, setSent] = useState<Value>();
  const latest = useRef(0);
  const shown = sent ?? recorded;

  async function send(value: Value): Promise<void> {
    if (value === shown) return;
    setSent(value);
    latest.current += 1;
    const own = latest.current;
    await write(value).catch(() => {});
    if (own === latest.current) setSent(undefined);
  }
  return [shown, send];
}
