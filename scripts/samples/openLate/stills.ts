/*
 * Draws the pictures of the show as SVG markup, 640 by 360 units. Each entry of `STILLS` takes
 * `paints`, which gives it the fills for its gradients and glows, and returns one string joined
 * from backgrounds, figures and light. SVG paints in the order of the markup, so what comes later
 * covers what came before: the order of the pieces is the depth of the scene. Helpers here make
 * rain, sky, wood and portraits, and the figures and the diner's furniture come from the two
 * neighbouring modules.
 */
import { at, blur, type Paints, repeat, type Still, scatter, stars } from "../drawing.ts";
import { backWall, counter, counterTop, diner, lamp, stool, street, time } from "./diner.ts";
import {
  arm,
  bear,
  bearShadow,
  bigPaw,
  coin,
  cup,
  paw,
  pawAt,
  raccoon,
  raccoonBack,
  raccoonHead,
  sleepingBear,
} from "./figures.ts";

/**
 * Streaks that lean 6 units to the left as they fall. A drop with x, y and size of 0.5 gives `M350
 * 170l-6 26`: 0.5 × 700, 0.5 × 380 - 20, and 18 + 0.5 × 16. The 20 taken from y lets streaks begin
 * above the upper edge, and 700 spreads them beyond the right one, so that neither edge is left
 * bare. Scenes add it last, to fall in front of everything.
 */
const rain = (count = 70, light = 0.22): string =>
  `<g stroke="#dfe6ff" stroke-width="1.200" opacity="${light}">${scatter(count, 5)
    .map(
      ({ x, y, size }) =>
        `<path d="M${(x * 700).toFixed(0)} ${(y * 380 - 20).toFixed(0)}l-6 ${(18 + size * 16).toFixed(0)}"/>`,
    )
    .join("")}</g>`;

/**
 * Sky, stars and a dark ridge, but no ground: the sky ends at 290 and the ridge at 300, so the
 * caller has to cover the rest down to 360. `waiting` does so with a rectangle from 262 on, which
 * also hides the ridge's flat lower edge.
 */
const night = (paints: Paints) =>
  `<rect width="640" height="290" fill="${paints.down("#0e0b22", "#271a42", "#5b2c55", "#8a3a55")}"/>${stars({ width: 640, height: 150 }, 70, 3)}<path d="M0 236C80 214 140 226 210 220 330 206 430 232 640 206V300H0Z" fill="#1a1128"/>`;

/** A dark wood. Each tree is three tiers of branches. */
const firs = (base: number, height: number, colour: string, seed: number): string =>
  `<g fill="${colour}">${scatter(30, seed)
    .map(({ size }, n) => {
      const x = n * 23 - 14 + size * 12;
      const h = height * (0.6 + size * 0.6);
      return repeat(3, (tier) => {
        const w = (15 + size * 8) * (0.55 + tier * 0.3);
        return `<path d="M${x} ${base - h * (1 - tier * 0.25)}L${x + w} ${base - h * (0.55 - tier * 0.24)}H${x - w}Z"/>`;
      });
    })
    .join("")}<rect y="${base - height * 0.3}" width="640" height="${height}"/></g>`;

/**
 * Takes a figure that is already markup and returns a still, so the figure is built once, when the
 * module loads, and only the backdrop waits for `paints`. A figure that needs `paints` itself
 * can't be passed in this way.
 */
const portrait =
  (who: string): Still =>
  (paints) =>
    `<rect width="640" height="360" fill="${paints.down("#7a3430", "#c06c42")}"/><circle cx="320" cy="150" r="300" fill="${paints.glow("#ffd993")}"/>${who}`;

/**
 * `satisfies` checks that each entry is a still, yet keeps the exact keys. show.ts builds its type
 * of picture names from them; an annotation as `Record<string, Still>` would widen that to any
 * string.
 */
export const STILLS = {
  // What is passed as `inside` is placed from the diner's own origin at (320, 268), not from the
  // picture's corner, hence the negative numbers. The light on the road comes after the diner, to
  // lie over the ground before it. Each pink streak starts 74 further right and 9 lower than the
  // one before, and is 12 shorter.
  waiting: (paints) =>
    night(paints) +
    `<rect y="262" width="640" height="98" fill="${paints.down("#2c1b34", "#0d0913")}"/>` +
    `<circle cx="320" cy="200" r="300" fill="${paints.glow("#ffb765")}" opacity=".7"/><circle cx="320" cy="78" r="100" fill="${paints.glow("#ff5a86")}" opacity=".8"/>` +
    at(
      320,
      268,
      diner(paints, {
        inside:
          at(-132, -72, raccoon({ looks: [-1, 0] }), 0.62) +
          at(0, -74, raccoon({ hat: true, eyes: "tired", mouth: "flat" }), 0.62) +
          at(134, -72, raccoon({ looks: [1, 0] }), 0.62) +
          at(-64, -50, cup(false), 0.6) +
          at(72, -50, cup(false), 0.6),
      }),
    ) +
    `<path d="M120 268H520L572 360H68Z" fill="#ffb765" opacity=".28" ${blur(8)}/><g stroke="#ff8aa8" stroke-width="3" opacity=".4" stroke-linecap="round">${repeat(5, (n) => `<path d="M${150 + n * 74} ${284 + n * 9}h${96 - n * 12}"/>`)}</g><path d="M292 326H362L368 339H284ZM60 330H146L140 343H46ZM510 330H594L608 343H518Z" fill="#f3dcae" opacity=".4"/>`,

  // The raccoons come before the counter, which hides their lower halves, and the stools come
  // last, as the nearest things. The cups of the stack stand 21 units apart in height, each drawn
  // over the one below.
  bored: (paints) =>
    backWall(paints, time(3, 0)) +
    lamp(paints, 110, 60) +
    lamp(paints, 530, 60) +
    at(150, 208, raccoon({ eyes: "shut" }, -16), 1.15) +
    arm("M96 286L112 248", [117, 240]) +
    at(322, 202, raccoon({ eyes: "tired", mouth: "flat", hat: true, looks: [0, 0.6] }), 1.15) +
    at(500, 206, raccoon({ eyes: "tired", looks: [-1, 0] }, 6), 1.15) +
    counter(paints, 268) +
    repeat(4, (n) => at(412, 268 - n * 21, cup(false), 1)) +
    stool(paints, 90, 318) +
    stool(paints, 245, 318) +
    stool(paints, 400, 318) +
    stool(paints, 555, 318),

  // The wide glow lies between two rows of firs, so the nearer row stands dark against it. The
  // wood's solid foot reaches below the horizon, and the ground from 238 on has to follow to cover
  // it. The two lights come after the trees and the road, so nothing hides them.
  lights: (paints) =>
    `<rect width="640" height="360" fill="${paints.down("#0a0a1d", "#1a1736", "#2c2244")}"/>${stars({ width: 640, height: 120 }, 40, 8)}` +
    firs(226, 130, "#14122a", 3) +
    `<circle cx="320" cy="196" r="210" fill="${paints.glow("#ffd98a")}" opacity=".5"/>` +
    firs(240, 92, "#0d0b1d", 11) +
    `<path d="M0 238H640V360H0Z" fill="#0b0915"/><path d="M286 238H354L560 360H80Z" fill="${paints.down("#2a2338", "#191325", "#2d1529")}"/><g fill="#f3dcae" opacity=".5"><path d="M317 250H323L324 260H316ZM314 272H326L328 290H312ZM309 308H331L335 340H305Z"/></g>` +
    [296, 346]
      .map(
        (x) =>
          `<circle cx="${x}" cy="194" r="52" fill="${paints.glow("#ffe7a8")}"/><circle cx="${x}" cy="194" r="9" fill="#fff6d8"/>`,
      )
      .join("") +
    `<path d="M0 330H640V360H0Z" fill="#ff5a86" opacity=".22" ${blur(8)}/>` +
    rain(90, 0.3),

  // Seen through the glass from outside: heads, then paws, then the window frame over both. The
  // frame's stroke is centred on the picture's edge, so only 17 of its 34 units show. The pair of
  // lights is drawn after the glare, as a reflection on the pane. The defaults of 0 are never
  // used, as each row has both numbers.
  hoping: (paints) =>
    `<rect width="640" height="360" fill="${paints.down("#ffd993", "#f5a95c", "#b4563a")}"/>` +
    lamp(paints, 60, 30) +
    lamp(paints, 590, 34) +
    at(122, 214, raccoon({ eyes: "wide", looks: [0.7, -0.7], mouth: "smile" }, 6), 2) +
    at(520, 218, raccoon({ eyes: "wide", looks: [-0.7, -0.7], mouth: "smile" }, -6), 2) +
    at(322, 206, raccoon({ eyes: "wide", looks: [0, -0.8], mouth: "open", hat: true }), 2.1) +
    [
      [40, 320],
      [212, 322],
      [428, 322],
      [606, 318],
    ]
      .map(([x = 0, y = 0]) => at(x, y, pawAt(0, 0), 2))
      .join("") +
    `<path d="M0 0H640V360H0Z" fill="none" stroke="#160d1a" stroke-width="34"/>` +
    `<path d="M90 0H230L70 360H-70ZM280 0H320L160 360H120Z" fill="#fff" opacity=".1"/>` +
    [286, 352]
      .map(
        (x) =>
          `<circle cx="${x}" cy="46" r="36" fill="${paints.glow("#fff2c4")}"/><circle cx="${x}" cy="46" r="6" fill="#fffbe8"/>`,
      )
      .join("") +
    rain(50, 0.35),

  // The bear's shape stands behind the ground and the diner, but his paws follow the diner and so
  // lie in front of it, each 128 units from the middle. The diner is scaled by 0.62 and the heads
  // inside by 0.74 of that, about 0.46 in all.
  looming: (paints) =>
    `<rect width="640" height="360" fill="${paints.down("#0c0a1f", "#221a40", "#4a2750")}"/>` +
    firs(300, 150, "#110e22", 3) +
    `<circle cx="320" cy="290" r="300" fill="${paints.glow("#ffb765")}" opacity=".75"/><circle cx="320" cy="196" r="120" fill="${paints.glow("#ff5a86")}" opacity=".5"/>` +
    at(320, 118, bearShadow(paints), 1.5) +
    `<rect y="322" width="640" height="38" fill="#120b18"/>` +
    at(
      320,
      326,
      diner(paints, {
        inside:
          at(-126, -44, raccoonHead({ eyes: "wide", looks: [0.4, -1] }), 0.74) +
          at(0, -42, raccoonHead({ eyes: "wide", looks: [0, -1], hat: true }), 0.74) +
          at(128, -44, raccoonHead({ eyes: "wide", looks: [-0.4, -1] }), 0.74),
      }),
      0.62,
    ) +
    at(192, 226, bigPaw()) +
    at(448, 226, bigPaw()) +
    `<path d="M180 326H460L500 360H140Z" fill="#ffb765" opacity=".3" ${blur(4)}/>` +
    rain(90, 0.3),

  // The second lamp is drawn near its own origin and then moved and turned by `at`, so that it
  // tilts about its upper end and not about the picture's corner. Drops come after the bear and
  // before the counter, while paw, coin and cup must follow the counter to lie on it. The three
  // backs are nearest, and come last.
  asking: (paints) =>
    street(paints) +
    lamp(paints, 92, 52) +
    at(566, 26, lamp(paints, 0, 10), 1, -24) +
    at(320, 128, bear({ mouth: "shy", looks: [0, 1] }), 1.32) +
    [
      [168, 170],
      [214, 232],
      [252, 200],
      [392, 204],
      [428, 236],
      [470, 176],
      [232, 250],
    ]
      .map(([x, y]) => `<path d="M${x} ${y}q-4 9 0 11 4-2 0-11Z" fill="#cfe6ff" opacity=".85"/>`)
      .join("") +
    counterTop(paints, 272) +
    `<ellipse cx="420" cy="282" rx="44" ry="6" fill="#000" opacity=".25" ${blur(2)}/>` +
    at(420, 262, paw(), 0.95) +
    at(340, 280, coin(paints), 1.15) +
    at(262, 279, cup(false), 1.1) +
    at(132, 350, raccoonBack(true), 1.25) +
    at(322, 354, raccoonBack(), 1.25) +
    at(508, 346, raccoonBack(), 1.25),

  // The head on top of the bear follows him, and its two paws follow the head, to rest on his fur.
  // The counter then cuts off the bodies. The large cup comes before the bear's paws, so they
  // close around it from both sides.
  cocoa: (paints) =>
    street(paints) +
    lamp(paints, 92, 40) +
    lamp(paints, 548, 40) +
    at(320, 166, bear({ eyes: "glad", mouth: "smile" }, true), 1.2) +
    at(322, 62, raccoonHead({ eyes: "glad", mouth: "smile" }), 0.95, 4) +
    at(292, 92, pawAt(0, 0, 180)) +
    at(354, 93, pawAt(0, 0, 180)) +
    at(112, 220, raccoon({ eyes: "glad", mouth: "smile" }, 12), 1.2) +
    at(528, 222, raccoon({ eyes: "glad", mouth: "open", hat: true }, -10), 1.2) +
    counterTop(paints, 302) +
    at(318, 294, cup(), 1.9) +
    at(268, 278, paw(), 0.8, 20) +
    at(374, 278, paw(), 0.8, -20) +
    at(62, 306, cup(), 1.1) +
    at(580, 306, cup(), 1.1),

  // The ground starts at 252, above the sky's end at 290, and covers the foot of the pale wood.
  // The bear follows the diner and his own shadow, and the sleeping heads come last to lie on him.
  dawn: (paints) =>
    `<rect width="640" height="290" fill="${paints.down("#5f7fa0", "#d79b97", "#ffc58a", "#ffe3a8")}"/>` +
    `<circle cx="540" cy="196" r="230" fill="${paints.glow("#fff0c0")}"/><circle cx="540" cy="196" r="30" fill="#fffbe6"/>` +
    firs(262, 70, "#8d7484", 3) +
    `<rect y="252" width="640" height="108" fill="${paints.down("#b8958a", "#77626c", "#453b4f")}"/>` +
    at(210, 272, diner(paints, { open: false }), 0.86) +
    `<ellipse cx="380" cy="332" rx="210" ry="14" fill="#2a2030" opacity=".5" ${blur(4)}/>` +
    at(380, 332, sleepingBear(paints)) +
    at(392, 196, raccoonHead({ eyes: "shut" }), 0.62, -14) +
    at(448, 206, raccoonHead({ eyes: "shut" }), 0.62, 12) +
    at(502, 232, raccoonHead({ eyes: "shut" }), 0.62, 30),

  pip: portrait(at(320, 200, raccoon({ hat: true, eyes: "tired", mouth: "flat" }), 2.7)),
  dot: portrait(at(320, 190, raccoon({ eyes: "glad", mouth: "smile" }, -8), 2.7)),
  moss: portrait(at(320, 190, raccoon({ mouth: "open" }, 5), 2.7)),
  guest: portrait(at(320, 180, bear({ mouth: "shy" }), 1.7)),
} satisfies Record<string, Still>;
