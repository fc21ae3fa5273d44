import { CommandIcon } from "./icons.ts";
import "./KeyCap.css";

/** A shortcut, such as "⌘Z", beside the words of its press. */
export const KeyCap = ({ keys }: { keys: string }) => (
  <kbd className="keyCap" aria-hidden>
    {keys.startsWith("⌘") && <CommandIcon />}
    {keys.replace("⌘", "")}
  </kbd>
);
