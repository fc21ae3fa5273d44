/** Pages that only decode pictures for main: never shown, and kept in memory alone. */
import { randomUUID } from "node:crypto";
import { BrowserWindow, type Session, session } from "electron";
import { emptyPage } from "../pageFiles.ts";
import type { WorkPage } from "../pictures.ts";
import { OWN_SCHEME } from "./schemes.ts";
import { permitOnly } from "./window.ts";

const INDEX = `${OWN_SCHEME}://pictures/`;

/** What the pages are given to read, once, by its address. */
const lent = new Map<string, () => Response>();
/** One for all pages: Electron keeps a session until it ends. */
let own: Session | null = null;

function openSession(): Session {
  const opened = session.fromPartition("pictures", { cache: false });
  opened.protocol.handle(OWN_SCHEME, ({ url }) => {
    if (url === INDEX) return emptyPage();
    const read = lent.get(url);
    lent.delete(url);
    return read?.() ?? new Response(null, { status: 404 });
  });
  permitOnly(opened);
  return opened;
}

export async function openWorkPage(): Promise<WorkPage> {
  own ??= openSession();
  const window = new BrowserWindow({
    show: false,
    webPreferences: { session: own, sandbox: true, contextIsolation: true },
  });
  function close(): void {
    // A quit closes it too.
    if (!window.isDestroyed()) window.destroy();
  }
  try {
    await window.loadURL(INDEX);
  } catch (error) {
    close();
    throw error;
  }
  return {
    close,
    run(expression, bytes, mediaType) {
      const url = `${INDEX}${randomUUID()}`;
      const headers = { "Content-Type": mediaType };
      lent.set(url, () => new Response(bytes, { headers }));
      return window.webContents.executeJavaScript(expression(url));
    },
  };
}
