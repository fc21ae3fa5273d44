/** One process for each profile, whichever host it runs: the first holds a socket that the later ones knock at. */
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { rmSync } from "node:fs";
import { createServer } from "node:net";
import { join, resolve } from "node:path";

/** Gives the lock back. */
export type Release = () => void;

/** Null when another process holds the profile; that one is told. */
export function lockInstance(
  profile: string,
  knocked: () => void,
  platform = process.platform,
): Release | null {
  const name = `mivo-${createHash("sha256").update(resolve(profile)).digest("hex").slice(0, 32)}`;
  // Linux has names that go with their process. Elsewhere a file stands for it, and outlives it. The person's own
  // temporary folder may lie too deep for a socket, and is emptied of what is some days old.
  const address = platform === "linux" ? `\0${name}` : join("/tmp", name);
  const held = hold(address, knocked);
  if (held) return held;
  if (knock(address)) return null;
  if (!address.startsWith("\0")) rmSync(address, { force: true });
  return hold(address, knocked);
}

function hold(address: string, knocked: () => void): Release | null {
  const server = createServer((visitor) => {
    visitor.on("error", () => {});
    visitor.end();
    knocked();
  });
  server.on("error", () => {});
  server.listen(address);
  server.unref();
  // A name that is taken is known at once; only the event about it comes later.
  return server.listening ? () => server.close() : null;
}

/**
 * In a process of its own, since this one may end before a connection of its own is made. A desk
 * that is too busy to answer holds its profile all the same.
 */
function knock(address: string): boolean {
  const program = `require("net").connect(${JSON.stringify(address)})
    .on("connect", () => process.exit(0)).on("error", () => process.exit(1))`;
  // Electron answers as Node.js does where it is told to.
  const env = { ...process.env, ELECTRON_RUN_AS_NODE: "1" };
  return spawnSync(process.execPath, ["-e", program], { env }).status === 0;
}
