// Makes the runs possible wherever they start: the programs they drive, and a current build.
import { mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { buildIfChanged } from "../scripts/build.mjs";
import { setUp } from "../scripts/setup.mjs";

/** Many containers let an ordinary user's Chromium build no sandbox. What the runs open in it is ours alone. */
function withoutSandbox(chromium: string): string {
  const program = join(mkdtempSync(join(tmpdir(), "mivo-chromium-")), "chromium");
  writeFileSync(program, `#!/bin/sh\nexec "${chromium}" --no-sandbox "$@"\n`, { mode: 0o755 });
  return program;
}

export default async function () {
  setUp({ anywhere: true });
  process.env.MIVO_CHROMIUM = withoutSandbox(process.env.MIVO_CHROMIUM ?? "chromium");
  await buildIfChanged();
}
