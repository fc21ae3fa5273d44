import { expect, test } from "vitest";
import { composePrompt } from "./composePrompt.ts";

const STILL = "The camera is locked on a tripod and does not move at all.";
const NOIR =
  "High-contrast black-and-white noir: hard key light, shadows of venetian blinds, wet streets.";
const TILT = "Camera: Tilt slowly from the ground up until the subject is seen in full.";

test.each([
  ["static", "noir", `A door opens.\n\n${NOIR}\n\n${STILL}`],
  ["tilt-up", "none", `A door opens.\n\n${TILT}`],
  [undefined, undefined, "A door opens."],
  ["constructor", "no such look", "A door opens."],
])("camera %s and look %s", (camera, look, sent) => {
  expect(composePrompt("  A door opens. ", camera, look)).toBe(sent);
});
