/*
 * Turns the address of a request into a file below one listed sample and hands that to
 * `serveFile`. The checks run in order: decoding, manifest, form of the path, real place on disk.
 * The first that fails settles the answer.
 */
import { realpathSync } from "node:fs";
import { join } from "node:path";
import { readManifest } from "../store/samples.ts";
import { below } from "../store/within.ts";
import { decoded, refuse, serveFile } from "./media.ts";

/**
 * Runs on decoded parts, so `media%2Fone.mp4` comes as one part holding a slash and is refused. An
 * empty part means a doubled or trailing slash.
 */
const climbs = (part: string): boolean => ["", ".", ".."].includes(part) || /[/\\]/.test(part);

/** Answers with a file of a sample show that ships: the address names the sample, then a path in it. */
export async function serveSampleMedia(request: Request, samples: string): Promise<Response> {
  const parts = new URL(request.url).pathname.slice(1).split("/").map(decoded);
  if (!parts.every((part) => part !== null)) return refuse(400, "bad path");
  const [id, ...path] = parts;
  const sample = readManifest(samples).find((one) => one.id === id);
  if (!sample) return refuse(404, "not found");
  if (path.length === 0 || path.some(climbs)) return refuse(403, "bad path");

  const folder = join(samples, sample.id);
  const file = path.join("/");
  try {
    const real = realpathSync(folder);
    const stays = below(real, realpathSync(samples)) && below(realpathSync(join(real, file)), real);
    if (!stays) return refuse(403, "bad path");
  } catch {
    return refuse(404, "not found");
  }
  return serveFile(request, folder, file);
}
