/** The application menu, drawn over the window: a small button, F10, and the items' shortcuts. */
import type { Facts, Menu, MenuCommand, MenuItem } from "../types.ts";
import { itemPressed } from "./menu/accelerators.ts";
import { type BarEvent, barProgram } from "./menu/barProgram.ts";
import { MENU, menuLook, pathOf } from "./menu/look.ts";
import { itemAt, type MenuPath, type MenuStep, stepBy, take } from "./menu/path.ts";
import { createRoles } from "./menu/roles.ts";
import type { Page, Pages } from "./page.ts";
import type { PanelEvent } from "./panels/frameProgram.ts";
import { askMessage } from "./panels/messageBox.ts";
import type { Panels } from "./panels/panels.ts";
import { sign } from "./panels/signs.ts";
import { PANEL_WORDS, type PanelLanguage } from "./panels/words.ts";

export interface MenuDeps {
  readonly pages: Pages;
  readonly panels: Panels;
  readonly facts: Pick<Facts, "platform" | "name" | "version">;
  /** The language of the shell's own parts. */
  language(): PanelLanguage;
  quit(): void;
}

/** The menu's own world in a page. */
const WORLD = "mivo-menu";
const TELL = "tellMivoMenu";

export function createMenu(deps: MenuDeps): Menu {
  const { pages, panels, facts } = deps;
  const { platform } = facts;
  const words = () => PANEL_WORDS[deps.language()];
  const roles = createRoles({
    quit: deps.quit,
    about(window) {
      const message = `${facts.name} ${facts.version}`;
      void askMessage(panels, window, { type: "info", message }, words().ok);
    },
  });
  let items: readonly MenuItem[] = [];
  let isOpen = false;

  async function perform(item: MenuCommand, page: Page): Promise<void> {
    if (!item.role) return item.click?.();
    await roles.perform(item.role, page).catch(() => {
      // The window closed before it was done.
    });
  }

  function open(page: Page): void {
    if (isOpen || items.length === 0) return;
    isOpen = true;
    let path: MenuPath = [0, -1];
    const panel = panels.open(page.window, {
      title: words().menu,
      width: 640,
      height: 480,
      focus: MENU,
      look: () => menuLook(items, path, words().menu, platform),
      hear: (event) => void follow(stepOf(event, path)),
      dismissed: () => {
        isOpen = false;
      },
    });

    async function follow(step: MenuStep): Promise<void> {
      if (step !== "close" && "path" in step) {
        path = step.path;
        return panel.update();
      }
      isOpen = false;
      // Closed first: an editing item acts on what had the focus before.
      await panel.close();
      if (step !== "close") await perform(step.perform, page);
    }
  }

  function stepOf(event: PanelEvent, path: MenuPath): MenuStep {
    if (event.type === "key") return stepBy(items, path, event.key);
    if (event.type === "input") return { path };
    const pointed = pathOf(event.id);
    if (!pointed) return "close";
    if (event.type === "press") return take(items, pointed);
    return { path: itemAt(items, pointed)?.submenu ? [...pointed, -1] : pointed };
  }

  function hearBar(event: BarEvent, page: Page): void {
    const item = event === "open" ? null : itemPressed(items, event, platform);
    if (event === "open") open(page);
    else if (item) void perform(item, page);
  }

  /** Gives a page the menu's button and keys, now and after every reload. */
  async function install(page: Page): Promise<void> {
    const { session } = page;
    session.on("Runtime.bindingCalled", ({ name, payload }) => {
      // Only the program below knows the binding, so the text is its own event.
      if (name === TELL) hearBar(JSON.parse(payload), page);
    });
    const look = JSON.stringify({ label: words().menu, icon: sign("menu").text });
    // In one go: the page waits for both, and the program finds the binding all the same.
    await Promise.all([
      session.send("Runtime.addBinding", { name: TELL, executionContextName: WORLD }),
      session.send("Page.addScriptToEvaluateOnNewDocument", {
        source: `(${barProgram})(globalThis, ${look}, (event) => ${TELL}(JSON.stringify(event)))`,
        worldName: WORLD,
        runImmediately: true,
      }),
    ]);
  }

  /** Pages that opened before there was a menu. */
  const bare = new Set<Page>();
  pages.onPage(async (page) => {
    if (items.length > 0) await install(page);
    else bare.add(page);
  });

  return {
    setMenu(next) {
      items = next;
      if (items.length === 0) return;
      for (const page of bare) {
        install(page).catch(() => {
          // Its window has closed.
        });
      }
      bare.clear();
    },
    menuItems: () => items,
  };
}
