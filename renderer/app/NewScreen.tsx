import { useEffect, useEffectEvent } from "react";
import { createModuleStore } from "./moduleStore.ts";
import { useLanguage } from "./words.ts";

/** Tells a new screen by its name to whoever does not see it. The focus stays free: its keys are the creator's. */

const newest = createModuleStore("");

/** Stands in a screen, or in a step of one: its name is read out as it comes. */
export function NewScreen({ name }: { name: string }): null {
  const language = useLanguage();
  const tell = useEffectEvent(() => newest.set(name));
  // biome-ignore lint/correctness/useExhaustiveDependencies: in another language it has another name.
  useEffect(() => tell(), [language]);
  return null;
}

/** There from the start: a line that only comes with its words is not read. */
export function ScreenNews() {
  return (
    <p role="status" className="unseen">
      {newest.use()}
    </p>
  );
}
