/** Draws what the address names, as the window would. */
import drawings from "gallery:drawings";
import { type ReactNode, useEffect } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { tellFirstFrame } from "../app/late.tsx";
import { applyWindowLanguage } from "../app/words.ts";
import { NOW } from "../takes/lastBoatHome/show.fixture.ts";

// The clock goes on from the moment at which the show of the tests stands.
const clock = Date.now;
const ahead = Date.parse(NOW) - clock();
Date.now = () => clock() + ahead;
globalThis.Date = new Proxy(Date, {
  construct: (date, given) => Reflect.construct(date, given.length > 0 ? given : [Date.now()]),
});

const asked = new URLSearchParams(location.search);
const names = Object.keys(drawings.draw);

/** React shows nothing before every script is there that the drawing needs. */
function Shown({ onShow, children }: { onShow: () => void; children: ReactNode }) {
  useEffect(onShow, [onShow]);
  return children;
}

async function draw(name: string): Promise<void> {
  const drawing = drawings.draw[name];
  const root = document.getElementById("root");
  if (!drawing || !root) throw new Error(`There are ${names.join(", ")}, and no ${name}.`);
  await applyWindowLanguage(asked.get("language") === "fr" ? "fr" : "en");
  await new Promise<void>((resolve) =>
    flushSync(() => createRoot(root).render(<Shown onShow={resolve}>{drawing()}</Shown>)),
  );
  tellFirstFrame();
  await document.fonts.ready;
}

const name = asked.get("name");
Object.assign(globalThis, { names, drawn: name && draw(name) });
