/** Questions and file panels as sheets of the window, and notices on the desktop. */
import {
  type BrowserWindow,
  dialog,
  type FileFilter as ElectronFilter,
  Notification,
  type OpenDialogOptions,
} from "electron";
import type { Dialogs, FileFilter, Notifications, ShellWindow } from "../types.ts";

export function createDialogs(
  nativeOf: (window: ShellWindow | null) => BrowserWindow | null,
): Dialogs & Notifications {
  /** Those that are shown: one that nothing refers to is forgotten, and its click with it. */
  const notices = new Set<Notification>();

  return {
    async message(window, { buttons = [], defaultId = 0, cancelId = 0, ...words }) {
      const over = nativeOf(window);
      const box = {
        ...words,
        buttons: buttons.length > 0 ? [...buttons] : ["OK"],
        defaultId,
        // A button that Escape presses is no longer pressed by Return.
        cancelId: cancelId === defaultId ? -1 : cancelId,
      };
      const { response } = await (over
        ? dialog.showMessageBox(over, box)
        : dialog.showMessageBox(box));
      // Below 0 none was pressed: the box went with its window.
      return response < 0 ? cancelId : response;
    },

    async openFiles(window, options) {
      const { title, message = title, startIn, button, choose, filters = [] } = options;
      const over = nativeOf(window);
      const properties: OpenDialogOptions["properties"] = [
        choose === "folders" ? "openDirectory" : "openFile",
      ];
      if (options.several) properties.push("multiSelections");
      if (options.createFolder) properties.push("createDirectory");
      const panel = {
        // A sheet shows no title.
        message,
        properties,
        filters: filters.map(nativeFilter),
        ...(startIn !== undefined && { defaultPath: startIn }),
        ...(button !== undefined && { buttonLabel: button }),
      };
      const { canceled, filePaths } = await (over
        ? dialog.showOpenDialog(over, panel)
        : dialog.showOpenDialog(panel));
      return canceled ? null : filePaths;
    },

    async saveFile(window, { title, path, filters }) {
      const over = nativeOf(window);
      const panel = { message: title, defaultPath: path, filters: filters.map(nativeFilter) };
      const { canceled, filePath } = await (over
        ? dialog.showSaveDialog(over, panel)
        : dialog.showSaveDialog(panel));
      return canceled ? null : filePath;
    },

    notificationsSupported: () => Notification.isSupported(),
    notify(words, onClick) {
      const notice = new Notification(words);
      const forget = () => void notices.delete(notice);
      notices.add(notice);
      notice.on("click", () => {
        forget();
        onClick();
      });
      notice.on("close", forget);
      notice.on("failed", forget);
      notice.show();
    },
  };
}

const nativeFilter = ({ name, extensions }: FileFilter): ElectronFilter => ({
  name,
  extensions: [...extensions],
});
