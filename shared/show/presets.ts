/** Directions that one take may be made with, beside its own prompt. Prompts are in English whatever the show speaks. */

export interface CameraPreset {
  /**
   * Has to be unique within its own list only. It is a plain string, so the compiler catches
   * neither a typo nor a duplicate.
   */
  id: string;
  /**
   * May differ from the id, as "Locked off" does for `static`, so a lookup has to go by the id.
   */
  label: string;
  /**
   * Cannot be worked out from the id: `dolly-zoom` has "cam-vertigo", `crash-zoom` has "cam-crash"
   * and `tilt-up` has "cam-tilt". A new preset has to spell it out.
   */
  motion: string;
  /**
   * Speaks of "the subject" or "the scene" and never of a particular person or place, so that the
   * same words fit beside the prompt of any shot.
   */
  direction: string;
}

/**
 * Not interchangeable with `LookSpec` in looks.ts, which is tied to a `StyleId`. The ids "noir"
 * and "anime" occur in both tables, with different wording in each.
 */
export interface LookPreset {
  /**
   * Means something only together with this list, since "noir" is also the id of a style.
   */
  id: string;
  label: string;
  /**
   * The tuple type holds an entry to exactly two colours, but it does not check that the strings
   * are colours.
   */
  swatch: readonly [string, string];
  /**
   * Has to make sense without the label, which is a separate member and may be worded differently:
   * "Cel animation" goes with "Hand-drawn cel animation".
   */
  direction: string;
}

/**
 * Similar presets differ in what moves: the dollies move the camera, the crash zoom only zooms,
 * and the dolly zoom does both in opposite directions. A new direction should keep such
 * differences plain. `readonly` protects the array at compile time, but not the members of each
 * preset.
 */
export const CAMERA_PRESETS: readonly CameraPreset[] = [
  {
    id: "static",
    label: "Locked off",
    motion: "cam-static",
    direction: "The camera is locked on a tripod and does not move at all.",
  },
  {
    id: "dolly-in",
    label: "Dolly in",
    motion: "cam-dolly-in",
    direction: "Move slowly and steadily toward the subject, ending closer than the shot began.",
  },
  {
    id: "dolly-out",
    label: "Dolly out",
    motion: "cam-dolly-out",
    direction: "Move slowly away from the subject, revealing what surrounds it.",
  },
  {
    id: "crash-zoom",
    label: "Crash zoom",
    motion: "cam-crash",
    direction: "Zoom suddenly and fast onto the subject at the key moment.",
  },
  {
    id: "orbit",
    label: "360 orbit",
    motion: "cam-orbit",
    direction: "Orbit smoothly around the subject in one continuous arc.",
  },
  {
    id: "crane-up",
    label: "Crane up",
    motion: "cam-crane-up",
    direction: "Rise up and back until the whole scene lies below.",
  },
  {
    id: "crane-down",
    label: "Crane down",
    motion: "cam-crane-down",
    direction: "Descend from high above the scene and settle at eye level.",
  },
  {
    id: "fpv",
    label: "FPV drone",
    motion: "cam-fpv",
    direction:
      "Fly fast like a first-person drone, weaving through the space and banking through the turns.",
  },
  {
    id: "handheld",
    label: "Handheld",
    motion: "cam-handheld",
    direction:
      "Hold the camera by hand, with natural breathing and small corrections, as in a documentary.",
  },
  {
    id: "whip-pan",
    label: "Whip pan",
    motion: "cam-whip",
    direction: "Pan fast from one subject to the next, with motion blur between them.",
  },
  {
    id: "tracking",
    label: "Tracking",
    motion: "cam-track",
    direction:
      "Move alongside the subject at walking pace, keeping them in the centre of the frame.",
  },
  {
    id: "dolly-zoom",
    label: "Dolly zoom",
    motion: "cam-vertigo",
    direction:
      "Move back while zooming in, so that the background stretches behind a steady subject.",
  },
  {
    id: "tilt-up",
    label: "Tilt up",
    motion: "cam-tilt",
    direction: "Tilt slowly from the ground up until the subject is seen in full.",
  },
  {
    id: "bullet-time",
    label: "Bullet time",
    motion: "cam-bullet",
    direction:
      "Sweep around the action while time stands almost still and everything in it hangs frozen.",
  },
];

/**
 * Having no look is an entry of its own, with an id and a swatch like the others, so a choice can
 * be held as an id in every case.
 */
export const LOOK_PRESETS: readonly LookPreset[] = [
  { id: "none", label: "No look", swatch: ["#2a2622", "#3a3530"], direction: "" },
  {
    id: "anamorphic-night",
    label: "Anamorphic night",
    swatch: ["#0d1b2a", "#e0a458"],
    direction:
      "Cinematic anamorphic night: deep blacks, practical lights, horizontal lens flares, shallow depth of field.",
  },
  {
    id: "sixteen-mm",
    label: "16 mm documentary",
    swatch: ["#6b5d4a", "#d8c7a4"],
    direction:
      "16 mm film: visible grain, soft halation, natural daylight and the framing of a documentary.",
  },
  {
    id: "golden-hour",
    label: "Golden hour",
    swatch: ["#a4462c", "#f4b860"],
    direction:
      "Golden hour: a warm low sun, long shadows and a glowing rim of light on the subjects.",
  },
  {
    id: "studio-clean",
    label: "Clean studio",
    swatch: ["#d9d6d0", "#f6f4f0"],
    direction:
      "Clean studio light on a seamless backdrop, with the crisp finish of a product film.",
  },
  {
    id: "motion-design",
    label: "Motion design",
    swatch: ["#ff5a36", "#1f2bff"],
    direction:
      "Flat 2D motion-design illustration: bold geometric shapes, a limited palette and smooth, eased animation.",
  },
  {
    id: "noir",
    label: "High-contrast noir",
    swatch: ["#0a0a0a", "#e8e8e8"],
    direction:
      "High-contrast black-and-white noir: hard key light, shadows of venetian blinds, wet streets.",
  },
  {
    id: "claymation",
    label: "Clay stop-motion",
    swatch: ["#c96f4a", "#6aa39b"],
    direction:
      "Handmade clay stop-motion: fingerprints in the clay, slightly stepped motion, a miniature set.",
  },
  {
    id: "anime",
    label: "Cel animation",
    swatch: ["#3d7dd8", "#ffd1dc"],
    direction: "Hand-drawn cel animation: clean line art, flat shading and painted backgrounds.",
  },
];
