import type { Notifications } from "../types.ts";
import { createDesktopNotices } from "./desktopNotices.ts";
import type { Page, Pages } from "./page.ts";

export interface NotificationDeps {
  readonly pages: Pages;
  readonly env: NodeJS.ProcessEnv;
  /** The application's name, which the desktop shows beside the words. */
  name(): string;
}

/** The notifications' own world in a page. */
const WORLD = "mivo-notices";
const TELL = "tellMivoNotice";

export function createNotifications({ pages, env, name }: NotificationDeps): Notifications {
  const desktop = createDesktopNotices(name, env);
  const open = new Set<Page>();
  const clicks = new Map<string, () => void>();
  let lastId = 0;

  pages.onPage(async (page) => {
    open.add(page);
    page.window.on("closed", () => open.delete(page));
    page.session.on("Runtime.bindingCalled", ({ name, payload }) => {
      if (name === TELL) clicks.get(payload)?.();
    });
    await page.session.send("Runtime.addBinding", { name: TELL, executionContextName: WORLD });
  });

  /** By the browser, which names the page's address beside the words. */
  async function showFrom({ session }: Page, title: string, body: string, onClick: () => void) {
    const id = String(++lastId);
    clicks.set(id, onClick);
    await session.send("Browser.grantPermissions", { permissions: ["notifications"] });
    const { frameTree } = await session.send("Page.getFrameTree");
    const { executionContextId } = await session.send("Page.createIsolatedWorld", {
      frameId: frameTree.frame.id,
      worldName: WORLD,
    });
    const [shownTitle, shownBody] = [title, body].map((text) => JSON.stringify(text));
    await session.send("Runtime.evaluate", {
      contextId: executionContextId,
      expression: `new Notification(${shownTitle}, { body: ${shownBody} }).onclick = () => ${TELL}("${id}")`,
    });
  }

  return {
    notificationsSupported: () => true,
    notify({ title, body }, onClick) {
      desktop
        .show(title, body, onClick)
        .catch(() =>
          Promise.all([...open].slice(0, 1).map((page) => showFrom(page, title, body, onClick))),
        )
        .catch(() => {
          // A notification that can't be shown is dropped: what it tells stands in the window too.
        });
    },
  };
}
