import type { RenderSpec } from "../../../shared/renderSpec.ts";
import { createAssets, FORMAT } from "./assets.ts";
import { empty, start } from "./markup.ts";
import { addSounds } from "./sounds.ts";
import { spineOf } from "./spine.ts";
import { time } from "./times.ts";

/**
 * The cut as a timeline that video editors open (FCPXML 1.10): its pictures on one spine, and every sound connected to
 * the picture that it starts in, in a lane of its role.
 */
export function fcpxml(spec: RenderSpec, title: string): string {
  const { fps, width, height } = spec;
  const assets = createAssets(fps);
  const spine = spineOf(spec, assets);
  addSounds(spec, spine, assets);

  const format = { id: FORMAT, frameDuration: `1/${fps}s`, width, height };
  const duration = time(spine.at(-1)?.endSec ?? 0, fps);
  const sequence = { format: FORMAT, duration, tcStart: "0s", tcFormat: "NDF" };
  return [
    `<?xml version="1.0" encoding="UTF-8"?>`,
    `<!DOCTYPE fcpxml>`,
    `<fcpxml version="1.10">`,
    `  <resources>`,
    `    ${empty("format", format)}`,
    ...assets.markup().map((asset) => `    ${asset}`),
    `  </resources>`,
    `  <library>`,
    `    ${start("event", { name: title })}${start("project", { name: title })}`,
    `      ${start("sequence", sequence)}<spine>`,
    ...spine.flatMap(({ tag, attributes, content }) => [
      `          ${start(tag, attributes)}`,
      ...content.map((line) => `            ${line}`),
      `          </${tag}>`,
    ]),
    `      </spine></sequence>`,
    `    </project></event>`,
    `  </library>`,
    `</fcpxml>`,
    "",
  ].join("\n");
}
