/*
 * Hands the shell a complete menu at each call of the function that createMenu answers. Nothing is
 * kept between calls: the platform, the recent folders, the words and the page of questions are
 * read again each time, so whoever changes one of them has to call it again. An item acts in one
 * of three ways: by a role, by a command sent to the window, or by a callback that opens a folder
 * or a page. On a Mac, settings and quitting stand in the application's own menu, elsewhere in the
 * file menu.
 */
import type { MenuCommand as Command, RecentFolder } from "../../shared/bridge.ts";
import { isKnown, SITE } from "../maker.ts";
import { sameOrigin } from "../providers/addresses.ts";
import type { MenuCommand, MenuRole, MenuSeparator, Shell } from "../shell/types.ts";
import { type Translate, tm } from "../strings/lookup.ts";

/** The application's menu, made anew whenever one of its words or folders changes. */

/** Sends the window somewhere. */
type Send = (command: Command) => void;

/**
 * One object serves at each place in all the menus, so it must not be changed for one of them.
 */
const separator: MenuSeparator = { type: "separator" };

/**
 * Such an item has no click: what it does follows from its role, and only its label is given here.
 */
const perform = (role: MenuRole, label: string): MenuCommand => ({ role, label });

/**
 * Shared by the application's menu and the file menu. Each making of the menu uses just one of the
 * two places, so the id and the shortcut occur once.
 */
const connectionsItem = (words: Translate, command: Send): MenuCommand => ({
  id: "app-connections",
  label: words("menu.settings"),
  accelerator: "CmdOrCtrl+,",
  click: () => command("go:connections"),
});

const appMenu = (name: string, words: Translate, command: Send): MenuCommand => ({
  role: "appMenu",
  label: name,
  submenu: [
    perform("about", words("menu.about", { name })),
    separator,
    connectionsItem(words, command),
    separator,
    perform("services", words("menu.services")),
    separator,
    perform("hide", words("menu.hide", { name })),
    perform("hideOthers", words("menu.hideOthers")),
    perform("unhide", words("menu.showAll")),
    separator,
    perform("quit", words("menu.quit", { name })),
  ],
});

const editMenu = (words: Translate): MenuCommand => ({
  label: words("menu.edit"),
  submenu: [
    perform("undo", words("menu.undo")),
    perform("redo", words("menu.redo")),
    separator,
    perform("cut", words("menu.cut")),
    perform("copy", words("menu.copy")),
    perform("paste", words("menu.paste")),
    perform("pasteAndMatchStyle", words("menu.pasteAndMatchStyle")),
    perform("delete", words("menu.delete")),
    perform("selectAll", words("menu.selectAll")),
  ],
});

const viewMenu = (words: Translate): MenuCommand => ({
  label: words("menu.view"),
  submenu: [
    perform("resetZoom", words("menu.actualSize")),
    perform("zoomIn", words("menu.zoomIn")),
    perform("zoomOut", words("menu.zoomOut")),
    separator,
    perform("toggleFullScreen", words("menu.fullScreen")),
  ],
});

const windowMenu = (words: Translate): MenuCommand => ({
  role: "window",
  label: words("menu.window"),
  submenu: [
    perform("minimize", words("menu.minimize")),
    perform("zoom", words("menu.zoom")),
    separator,
    perform("front", words("menu.front")),
  ],
});

/** Without a page of questions its item can't be pressed. */
const helpMenu = (words: Translate, command: Send, openPage: (() => void) | null): MenuCommand => ({
  role: "help",
  label: words("menu.help"),
  submenu: [
    { id: "help-feedback", label: words("menu.feedback"), click: () => command("go:feedback") },
    separator,
    {
      id: "help-questions",
      label: words("menu.questions"),
      ...(openPage ? { click: openPage } : { enabled: false }),
    },
  ],
});

/**
 * The two functions for folders are called late: recent at each making of the menu, openFrom when
 * an item is pressed.
 */
export interface MenuDeps {
  shell: Pick<Shell, "facts" | "setMenu" | "openExternal">;
  /** The folders to offer again. */
  recent(): readonly RecentFolder[];
  /** Opens a folder, or the one that the creator chooses. */
  openFrom(root?: string): void;
  command: Send;
}

/** Answers the function that makes the menu anew. */
export function createMenu({ shell, recent, openFrom, command }: MenuDeps): () => void {
  // Both uses in the file menu and the one in the list of menus ask this, so that settings and
  // quitting are neither lost nor shown twice.
  const onMac = () => shell.facts.platform === "darwin";

  function fileMenu(words: Translate): MenuCommand {
    const { name } = shell.facts;
    // The name in here is the show's and hides the application's, which the item for quitting
    // needs further down. Each click holds the root from when the menu was made. The folder may be
    // gone by the time it is pressed, and openFrom has to cope with that.
    const shows = recent().map(({ root, name }) => ({ label: name, click: () => openFrom(root) }));
    return {
      label: words("menu.file"),
      submenu: [
        { label: words("menu.openFolder"), accelerator: "CmdOrCtrl+O", click: () => openFrom() },
        {
          label: words("menu.openRecent"),
          submenu: shows.length > 0 ? shows : [{ label: words("menu.noRecent"), enabled: false }],
        },
        separator,
        ...(onMac() ? [] : [connectionsItem(words, command), separator]),
        perform("close", words("menu.close")),
        ...(onMac() ? [] : [perform("quit", words("menu.quit", { name }))]),
      ],
    };
  }

  function openQuestions(): (() => void) | null {
    const page = tm("menu.questionsUrl");
    const isThere = isKnown(page) && sameOrigin(page, SITE);
    // A page that fails to open is passed over in silence. Without the catch it would be an
    // unhandled rejection.
    return isThere ? () => void shell.openExternal(page).catch(() => {}) : null;
  }

  // The order here is the order on the bar, and macOS takes the first menu as the application's
  // own.
  return () =>
    shell.setMenu([
      ...(onMac() ? [appMenu(shell.facts.name, tm, command)] : []),
      fileMenu(tm),
      editMenu(tm),
      viewMenu(tm),
      windowMenu(tm),
      helpMenu(tm, command, openQuestions()),
    ]);
}
