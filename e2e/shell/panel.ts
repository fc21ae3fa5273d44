/** Looks at the host's panels from outside the page's own scripts, and presses keys as a person does. */
import { expect } from "vitest";
import type { Session } from "../../main/shell/chromium/pipe.ts";

/** The value of an expression in the topmost panel. */
async function inPanel(session: Session, expression: string): Promise<unknown> {
  const { frameTree } = await session.send("Page.getFrameTree");
  const frame = frameTree.childFrames?.at(-1) ?? frameTree;
  const { executionContextId } = await session.send("Page.createIsolatedWorld", {
    frameId: frame.frame.id,
    worldName: "test",
  });
  const { result } = await session.send("Runtime.evaluate", {
    contextId: executionContextId,
    expression,
  });
  return result.value;
}

/** Waits for a panel with these words, by default anywhere in it, that has the keyboard. */
export async function panelShows(session: Session, words: string, part = "#panel"): Promise<void> {
  const text = `document.querySelector(${JSON.stringify(part)})?.innerText ?? ''`;
  const read = () => inPanel(session, `document.hasFocus() ? ${text} : ''`).catch(() => "");
  await expect.poll(read).toContain(words);
}

/** Waits until the page has its window to itself again. */
export async function panelCloses(session: Session): Promise<void> {
  const frames = async () => (await session.send("Page.getFrameTree")).frameTree.childFrames;
  await expect.poll(frames).toBeUndefined();
}

const SHIFT = 8;
const CONTROL = 2;
const TEXTS: Readonly<Record<string, string>> = { Enter: "\r", " ": " " };
const CODES: Readonly<Record<string, number>> = { Enter: 13, Escape: 27, Tab: 9, " ": 32 };

/** Presses keys one after another: "Enter", "Control+o", "a". */
export async function press(session: Session, ...keys: string[]): Promise<void> {
  for (const pressed of keys) {
    const [, modifier, key = ""] = /^(?:(Control|Shift)\+)?(.+)$/.exec(pressed) ?? [];
    const modifiers = modifier === "Control" ? CONTROL : modifier === "Shift" ? SHIFT : 0;
    const text = modifiers === CONTROL ? undefined : key.length === 1 ? key : TEXTS[key];
    const event = { key, modifiers, windowsVirtualKeyCode: CODES[key] ?? 0 };
    await session.send("Input.dispatchKeyEvent", {
      ...event,
      ...(text ? { type: "keyDown", text } : { type: "rawKeyDown" }),
    });
    // The key may have closed the window that it was pressed in.
    await session.send("Input.dispatchKeyEvent", { ...event, type: "keyUp" }).catch(() => {});
  }
}
