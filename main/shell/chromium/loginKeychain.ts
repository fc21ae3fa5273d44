/** A Mac's login keychain, which keeps one master key for Mivo. */
import { execFile } from "node:child_process";

const SECURITY = "/usr/bin/security";
/** Electron keeps a key of another length as the account "Mivo": neither host could use the other's. */
const ITEM = ["-s", "Mivo Safe Storage", "-a", "Mivo in Chromium"];

/** The key that is kept, or one just drawn and kept; null where the keychain stays locked. */
export async function loginKey(
  draw: () => Uint8Array,
  security = SECURITY,
): Promise<Uint8Array | null> {
  const read = () => run(security, ["find-generic-password", ...ITEM, "-w"]);
  const kept = await read();
  if (kept.done) return Buffer.from(kept.text.trim(), "base64");
  if (kept.code !== NOT_FOUND) return null;
  const key = Buffer.from(draw()).toString("base64");
  const item = ITEM.map((word) => JSON.stringify(word)).join(" ");
  // Given on its input: a command line is open to every process of the machine.
  await run(security, ["-i"], `add-generic-password ${item} -w ${key}\n`);
  const saved = await read();
  return saved.done ? Buffer.from(saved.text.trim(), "base64") : null;
}

/** The tool's exit code for an item that is not there, unlike one that the person keeps closed. */
const NOT_FOUND = 44;

type Run =
  { readonly done: true; readonly text: string } | { readonly done: false; readonly code: unknown };

function run(program: string, args: readonly string[], input = ""): Promise<Run> {
  return new Promise((resolve) => {
    const child = execFile(program, args, (error, text) => {
      resolve(error ? { done: false, code: error.code } : { done: true, text });
    });
    // The tool may end without reading; what it answers tells enough.
    child.stdin?.on("error", () => {}).end(input);
  });
}
