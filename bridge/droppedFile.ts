import type { Transport } from "./transport.ts";

/** The path of a file or folder that was dropped on the window; "" for one the page made itself. */
export async function pathForFile(file: File, { invoke }: Transport): Promise<string> {
  const name = `mivo-${crypto.randomUUID()}`;
  Object.defineProperty(globalThis, name, { value: file, configurable: true });
  try {
    return String(await invoke("shell:file", name));
  } finally {
    Reflect.deleteProperty(globalThis, name);
  }
}
