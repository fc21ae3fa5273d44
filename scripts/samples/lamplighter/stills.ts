/*
 * Draws the eight pictures of the film as SVG markup on a canvas 360 wide and 640 high. Each still
 * is a function that takes the paints and joins strings from back to front: sky, stars and moon,
 * then houses, then figures and whatever stands before them. SVG paints in document order, so
 * moving a line moves a thing in depth. The figures and the town come from the two neighbouring
 * modules, drawn around their own zero and put in place with a position, a scale and a turn.
 */
import { at, blur, type Paints, repeat, type Still, scatter, stars } from "../drawing.ts";
import { face, glass, ladder, man, NIGHTCAP, pole, TOP_HAT } from "./figures.ts";
import { cat, cloud, cock, moon, row, streetLamp } from "./town.ts";

/**
 * Covers the whole canvas, so it has to come first in a still; anything joined before it would be
 * hidden.
 */
const sky = (paints: Paints, ...colours: string[]) =>
  `<rect width="360" height="640" fill="${paints.down(...colours)}"/>`;
/**
 * From the top of the sky to the bottom. Shared by the two stills that don't bring a night of
 * their own.
 */
const NIGHT = ["#0a1027", "#131c42", "#1f2d5c", "#2f4274"];

/**
 * Stones lie in rows that grow and spread towards the viewer, because the distance between them
 * rises with the square of the row. A stone with a down of 0.5 falls in row floor(4.5) = 4, so
 * with y at 530 its middle is at 530 + 12 + 20.8 + 16 = 578.8 and its half height is 1.6 + 1.4 =
 * 3. Inside the callback, row is this number and hides the imported function of the same name.
 */
const cobbles = (y: number, light: string): string =>
  `<g fill="${light}" opacity=".16">${scatter(90, 9)
    .map(({ x, y: down, size }) => {
      const row = Math.floor(down * 9);
      return `<ellipse cx="${(x * 360).toFixed(0)}" cy="${y + 12 + row * row * 1.3 + row * 4}" rx="${(5 + row * 1.2 + size * 4).toFixed(1)}" ry="${(1.6 + row * 0.35).toFixed(1)}"/>`;
    })
    .join("")}</g>`;

/**
 * The check at the end with satisfies tests each entry without widening the type, so the keys stay
 * known as exact names and can serve as a type elsewhere. The functions may use darkSun, which is
 * defined further down, because none of them runs while this object is being built.
 */
export const STILLS = {
  // The three rows of houses get darker as they come nearer. The ground starts at 530, above the
  // front row's base of 540, and so hides where those houses end. The ladder comes before the man,
  // who is painted over it.
  street: (paints) =>
    sky(paints, "#1a2450", "#42447c", "#9a628a", "#f0a071", "#f0a071") +
    row(420, "#3a3a6c", { seed: 4, height: 150 }) +
    row(480, "#272c5a", { seed: 7, height: 190 }) +
    row(540, "#181d42", { seed: 12, height: 190 }) +
    `<rect y="530" width="360" height="110" fill="${paints.down("#2c2f5c", "#12163a")}"/>` +
    cobbles(530, "#c9b7d8") +
    at(58, 570, streetLamp(paints, true), 1.5) +
    at(318, 560, streetLamp(paints, false), 1.35) +
    `<ellipse cx="186" cy="601" rx="52" ry="6" fill="#000" opacity=".4"/>` +
    at(112, 505, ladder(170), 1, 74) +
    at(186, 600, man({ arm: "M4-84C10-78 18-82 16-92" }), 1.15),

  // Hand, pole and spark are placed by separate numbers that must move together. The arm ends at
  // 36, -106, which at scale 2 from 140, 556 is 212, 344, and the pole starts at 212, 346. A line
  // of 52 going up from there with a turn of 16 degrees ends near 226, 296, where the white glow
  // is centred.
  lighting: (paints) =>
    sky(paints, ...NIGHT) +
    stars({ width: 360, height: 300 }, 40, 2) +
    row(640, "#16204a", { seed: 4, height: 330 }) +
    `<circle cx="246" cy="190" r="330" fill="${paints.glow("#ffc873")}"/>` +
    at(246, 640, streetLamp(paints, true), 3.1) +
    at(150, 700, ladder(470, 46), 1, 8) +
    at(140, 556, man({ arm: "M6-84C20-84 32-92 36-106", tilt: -14 }), 2) +
    at(212, 346, pole(paints, 52, false), 1, 16) +
    `<circle cx="227" cy="294" r="46" fill="${paints.glow("#ffffff")}"/>`,

  // The moon is painted before the houses, so that roofs can stand in front of it, and the ground
  // after them, to cover their feet. Each lamp is x, y and scale; the outer two are smaller and
  // stand a little higher, which puts them further away. The defaults for x and y would only count
  // for a shorter list.
  dark: (paints) =>
    sky(paints, "#070b1c", "#0f1636", "#1b2750", "#2c3c6c") +
    stars({ width: 360, height: 350 }, 130, 6) +
    at(228, 168, moon(paints, 78, false)) +
    row(510, "#131b40", { seed: 5, height: 110 }) +
    row(560, "#0e1534", { seed: 8, height: 120, windows: "lit" }) +
    `<path d="M0 556C90 536 210 560 360 540V640H0Z" fill="${paints.down("#2a3158", "#0d1230")}"/>` +
    [
      [40, 560, 0.62],
      [110, 566, 0.7],
      [266, 558, 0.7],
      [334, 552, 0.62],
    ]
      .map(([x = 0, y = 0, scale]) => at(x, y, streetLamp(paints, true), scale))
      .join("") +
    at(246, 608, cat(), 1) +
    at(132, 612, ladder(150)) +
    at(176, 612, man({ tilt: -34, arm: "M4-84C-6-70-16-66-30-72" }), 1.05),

  // What each lens reflects is drawn around zero on a square of 60, with the unlit moon at radius
  // 17 inside it. The blurred circles are street lamps out of focus, and come before the face so
  // that they stay behind it.
  looking: (paints) =>
    sky(paints, ...NIGHT) +
    stars({ width: 360, height: 400 }, 60, 3) +
    `<g ${blur(8)}>${[
      [40, 470, 26],
      [326, 430, 30],
      [300, 540, 22],
      [70, 560, 18],
    ]
      .map(([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}" fill="#ffc873" opacity=".55"/>`)
      .join("")}</g>` +
    at(
      180,
      352,
      face(
        glass(
          `<rect x="-30" y="-30" width="60" height="60" fill="#101938"/>${stars({ width: 60, height: 60 }, 14, 4)}${at(2, -2, moon(paints, 17, false))}`,
        ),
        TOP_HAT,
      ),
      1.18,
      -5,
    ),

  // The red ties follow the ladder's lean. Each part is a share of its height of 420, and a turn
  // of 4 degrees moves the top about 29 sideways, hence part * 30. For 0.3 the tie begins at x 147
  // and y 434. The pole again starts where the arm ends: 158 + 24 * 0.62 is about 173, and 330 -
  // 108 * 0.62 about 263. One cloud comes after the ladder and passes in front of it.
  climbing: (paints) =>
    sky(paints, "#060a1a", "#0c1330", "#182349", "#2b3b6b") +
    stars({ width: 360, height: 560 }, 170, 9) +
    at(206, 66, moon(paints, 112, false)) +
    cloud(70, 300, 130, "#3a4a7c", 0.7) +
    cloud(320, 420, 150, "#3a4a7c", 0.55) +
    at(150, 560, ladder(420, 22), 1, 4) +
    [0.3, 0.62]
      .map(
        (part) =>
          `<path d="M${138 + part * 30} ${560 - part * 420}l26 3M${140 + part * 30} ${555 - part * 420}l22 12" stroke="#c8452f" stroke-width="4"/>`,
      )
      .join("") +
    at(158, 330, man({ arm: "M6-84C16-90 22-98 24-108", tilt: -26 }), 0.62) +
    at(175, 264, pole(paints, 26), 1, 10) +
    cloud(220, 392, 120, "#51639a", 0.6) +
    row(640, "#0c1230", { seed: 3, height: 110, windows: "lit" }),

  // The clip circle repeats the moon's centre and radius, so that the new light stays on the disc
  // and doesn't spill into the sky; change both together. The light at 118, 300 is about 239 from
  // the moon's centre, just inside the radius of 250. The fist is painted after the pole, so the
  // fingers close over it.
  touching: (paints) =>
    sky(paints, "#060a1a", "#0c1330", "#182349") +
    stars({ width: 360, height: 640 }, 120, 12) +
    at(352, 250, moon(paints, 250, false)) +
    `<clipPath id="moon"><circle cx="352" cy="250" r="250"/></clipPath><g clip-path="url(#moon)"><circle cx="118" cy="300" r="230" fill="${paints.glow("#ffd98a")}"/><circle cx="118" cy="300" r="120" fill="${paints.glow("#fff6d0")}"/></g>` +
    at(40, 700, ladder(330, 60), 1, 6) +
    `<path d="M-20 600C10 540 30 500 60 462" stroke="#dd9a35" stroke-width="62" stroke-linecap="round" fill="none"/><path d="M-40 590C-6 530 14 494 40 454" stroke="#8a4d22" stroke-width="18" stroke-linecap="round" fill="none" opacity=".6"/>` +
    at(66, 452, pole(paints, 128), 1, 17) +
    `<circle cx="70" cy="444" r="25" fill="#f0b890"/><path d="M52 436Q70 424 90 438M50 448Q70 438 92 450" stroke="#c98a66" stroke-width="4" fill="none"/>`,

  // The one still whose moon is lit. The houses come after the ladder and hide its foot, and the
  // cats come last to sit in front of the roofs.
  shining: (paints) =>
    sky(paints, "#16264f", "#2c4a80", "#5d7ea8", "#9db4c4") +
    stars({ width: 360, height: 400 }, 50, 6) +
    at(180, 206, moon(paints, 130, true)) +
    cloud(40, 330, 130, "#dfe6ea", 0.5) +
    cloud(330, 300, 120, "#dfe6ea", 0.45) +
    at(170, 560, ladder(300, 24), 1, 2) +
    at(176, 266, man({ arm: "M6-84C22-94 30-106 34-122", tilt: -10 }), 0.92) +
    row(600, "#3c5585", { seed: 5, height: 130 }) +
    row(650, "#22345f", { seed: 3, height: 130 }) +
    at(70, 566, cat("#101a38"), 0.8) +
    at(296, 558, cat("#101a38"), 0.9),

  // The window has its own coordinates around 180, 200. Sun, houses and cock are clipped to the
  // pane, and bars and frame follow to cover the cut edges. The row of houses is moved 180 to the
  // left, so that it starts outside the frame. Each lens repeats the sun at 0.24, where its rays
  // reach 96 * 0.24 = 23 and fit the half width of 30. The blanket comes last and lies over the
  // bed and whoever is in it.
  morning: (paints) =>
    sky(paints, "#4a4560", "#5b5068", "#3a3248") +
    at(
      180,
      200,
      `<rect x="-130" y="-160" width="260" height="300" rx="10" fill="${paints.down("#8f9cb8", "#b9b3c4", "#d3bfc0")}"/><clipPath id="view"><rect x="-130" y="-160" width="260" height="300" rx="10"/></clipPath><g clip-path="url(#view)">${at(10, 10, darkSun(paints))}${at(-180, 0, row(150, "#5d6384", { seed: 5, height: 84 }))}${at(-90, 44, cock("#343a5c"), 1.15)}</g><path d="M0-160V140M-130-20H130" stroke="#2a2236" stroke-width="8"/><rect x="-130" y="-160" width="260" height="300" rx="10" fill="none" stroke="#2a2236" stroke-width="14"/>`,
    ) +
    at(300, 640, ladder(290, 34), 1, 5) +
    at(308, 446, TOP_HAT, 0.46, 14) +
    `<path d="M-20 640V440C-20 404 270 404 270 440V640Z" fill="#3d2c33"/><path d="M14 560C-4 450 30 430 142 432 262 430 288 452 274 560Z" fill="#f1eef4"/>` +
    at(
      146,
      478,
      face(
        glass(
          `<rect x="-30" y="-30" width="60" height="60" fill="#c3bccb"/>${at(0, 2, darkSun(paints), 0.24)}`,
        ),
        NIGHTCAP,
      ),
      0.82,
      -4,
    ) +
    `<path d="M-10 640V560C60 520 250 520 370 566V640Z" fill="#7fa6c9"/>`,
} satisfies Record<string, Still>;

/**
 * Twelve rays, 30 degrees apart, close the circle. They start at 64 while the disc ends at 56,
 * which leaves a gap of 8. The rim has a radius of 55 and a width of 2, so its outer edge meets
 * that of the disc.
 */
const darkSun = (paints: Paints): string =>
  `${repeat(12, (n) => `<path d="M-11-64L0-96 11-64Z" fill="#2b3152" transform="rotate(${n * 30})"/>`)}<circle r="56" fill="${paints.down("#3c4368", "#232a4a")}"/><circle r="55" fill="none" stroke="#8d97bd" stroke-width="2"/>`;
