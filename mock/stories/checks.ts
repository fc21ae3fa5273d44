import { createHash } from "node:crypto";
import { type Fields, fields, text } from "../exchange.ts";
import { STORIES } from "./stories.ts";

/** What a model finds that looks at a filmed episode, or at a show's designs: something now and then. */

/* The watch */

/** Lines that are said on a face: it is in the picture, however the shot was filmed. */
const onCamera = new Set<string>();
JSON.stringify(STORIES, (_key, member) => {
  if (member?.onCamera) onCamera.add(member.text);
  return member;
});

export function watched(parts: readonly Fields[]) {
  const labels = parts.map((part) => text(part.text));
  return {
    portraits: {},
    shots: labels
      .filter((label) => /^Shot \d+: /.test(label))
      .map((label) => {
        const shot = fields(JSON.parse(label.slice(label.indexOf("{"))));
        const words = text(shot.words);
        const shows = shot.route === "lips" || onCamera.has(words);
        const mouth = words === "" ? "none" : shows ? "visible" : "hidden";
        const drifting = STORIES.find(({ watch }) => watch.n === shot.n && watch.words === words);
        return {
          n: shot.n,
          mouth,
          ...(labels.includes(`Shot ${shot.n} picture:`) && { pictureMouth: mouth }),
          ages: {},
          drift: drifting?.watch.drift ?? "",
        };
      }),
  };
}

/* The designs */

const OWN = { close: false, like: "", change: "" };

/** The pictures that were found close. Whoever draws such a design anew has made it their own. */
const found = new Map<string, string>();

export function checked(parts: readonly Fields[]) {
  const pictures = parts.flatMap(({ text: label }, i) => {
    const [, name] = /^Picture \d+: (.*)$/s.exec(text(label)) ?? [];
    return name === undefined ? [] : [{ name, image: JSON.stringify(parts[i + 1]) }];
  });
  return {
    pictures: pictures.map(({ name, image }, i) => ({ n: i + 1, ...verdict(name, image) })),
  };
}

function verdict(name: string, image: string) {
  const close = STORIES.find(({ originality }) => originality.picture === name);
  if (!close) return OWN;
  const print = createHash("sha256").update(image).digest("hex");
  const before = found.get(name);
  if (before === undefined) found.set(name, print);
  return before === undefined || before === print ? close.originality.finding : OWN;
}
