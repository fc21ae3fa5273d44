/*
 * Shows a message box as a panel and turns what the person does there into a button's index. The
 * markup gives each button an id made from its index, and the listener reads the index back out of
 * that id when a press arrives. Keys and a closed window lead to the default or the cancel index,
 * so the promise resolves on each of these ways out.
 */
import { type Html, html } from "../../html.ts";
import type { MessageBox, ShellWindow } from "../../types.ts";
import type { PanelEvent } from "./frameProgram.ts";
import type { Panels } from "./panels.ts";
import { sign } from "./signs.ts";

/** Asks over the window; the index of the pressed button. */
export function askMessage(
  panels: Panels,
  window: ShellWindow | null,
  box: MessageBox,
  ok: string,
): Promise<number> {
  // An empty list counts as none, so there is at least one button, at index 0.
  const buttons = box.buttons?.length ? box.buttons : [ok];
  const { defaultId = 0, cancelId = 0 } = box;
  return new Promise((resolve) => {
    const panel = panels.open(window, {
      title: box.message,
      width: 480,
      height: heightOf(box, buttons),
      focus: buttonId(defaultId),
      look: () => ({ parts: { panel: boxLook(box, buttons, defaultId) } }),
      hear(event) {
        const answer = answerOf(event, defaultId, cancelId);
        if (answer === null) return;
        // Closing marks the panel as over at once, so no later event or `dismissed` follows. The
        // answer doesn't wait for the focus to return.
        void panel.close();
        resolve(answer);
      },
      dismissed: () => resolve(cancelId),
    });
  });
}

const buttonId = (index: number) => `button-${index}`;

function answerOf(event: PanelEvent, defaultId: number, cancelId: number): number | null {
  // "button-2" gives 2.
  if (event.type === "press") return Number(event.id.replace("button-", ""));
  if (event.type !== "key") return null;
  if (event.key === "Escape") return cancelId;
  // With the focus on a button Return presses that one, and arrives as a press.
  return event.key === "Enter" ? defaultId : null;
}

function boxLook(box: MessageBox, buttons: readonly string[], defaultId: number): Html {
  return html`
    <main class="card message" role="alertdialog" aria-modal="true" aria-labelledby="message"
      aria-describedby="detail">
      <div class="sign ${box.type}">${sign(box.type)}</div>
      <div class="words">
        <h1 id="message">${box.message}</h1>
        ${box.detail ? html`<p id="detail">${box.detail}</p>` : null}
      </div>
      <footer>${buttons.map(
        (label, index) => html`<button id="${buttonId(index)}" data-press
          class="${index === defaultId ? "main" : ""}">${label}</button>`,
      )}</footer>
    </main>`;
}

/** Room for the words in a window of the box's own; what is longer scrolls. */
function heightOf({ message, detail = "" }: MessageBox, buttons: readonly string[]): number {
  // An empty line still takes one: 40 characters at a width of 36 make 2 lines, and "" makes 1.
  const lines = (text: string, width: number) =>
    text.split("\n").reduce((sum, line) => sum + Math.max(1, Math.ceil(line.length / width)), 0);
  const stacked = buttons.join("").length > 44 ? 44 * buttons.length : 44;
  // A one-line message without detail and with one short button gets 96 + 26 + 21 + 44 = 187.
  return Math.min(640, 96 + lines(message, 36) * 26 + lines(detail, 52) * 21 + stacked);
}
