import { createHash } from "node:crypto";
import {
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { deserialize, serialize } from "node:v8";

/** What a service knows by id. */
export type Memory<Value> = Pick<Map<string, Value>, "get" | "set" | "has" | "delete">;

/** A memory that outlives its process: one file for each value. What is older than `keptMs` is forgotten. */
export function createMemory<Value>(folder: string, keptMs = Number.POSITIVE_INFINITY) {
  const known = new Map<string, Value>();
  mkdirSync(folder, { recursive: true });
  for (const file of readdirSync(folder).map((name) => join(folder, name))) {
    if (Date.now() - statSync(file).mtimeMs > keptMs) rmSync(file, { force: true });
  }
  const fileOf = (id: string) => join(folder, createHash("sha256").update(id).digest("hex"));

  function get(id: string): Value | undefined {
    if (known.has(id)) return known.get(id);
    try {
      const value: Value = deserialize(readFileSync(fileOf(id)));
      known.set(id, value);
      return value;
    } catch {
      // Never written, or damaged: either way nothing is known.
      return undefined;
    }
  }

  const memory: Memory<Value> = {
    get,
    has: (id) => get(id) !== undefined,
    set(id, value) {
      const file = fileOf(id);
      try {
        writeFileSync(`${file}.new`, serialize(value));
        renameSync(`${file}.new`, file);
      } catch (error) {
        console.error("The stand-in will forget this when it ends:", error);
      }
      return known.set(id, value);
    },
    delete(id) {
      rmSync(fileOf(id), { force: true });
      return known.delete(id);
    },
  };
  return memory;
}
