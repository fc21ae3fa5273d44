/** Draws what the address names, as the window would. */
import drawings from "gallery:drawings";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { applyWindowLanguage } from "../app/words.ts";

const asked = new URLSearchParams(location.search);
const names = Object.keys(drawings.draw);

async function draw(name: string): Promise<void> {
  const drawing = drawings.draw[name];
  const root = document.getElementById("root");
  if (!drawing || !root) throw new Error(`There are ${names.join(", ")}, and no ${name}.`);
  await applyWindowLanguage(asked.get("language") === "fr" ? "fr" : "en");
  flushSync(() => createRoot(root).render(drawing()));
  await document.fonts.ready;
}

const name = asked.get("name");
Object.assign(globalThis, { names, drawn: name && draw(name) });
