import { createContext, type ReactNode, useContext, useEffect, useState } from "react";
import type { AppInfo, BootSnapshot, LanguagePreference } from "../../shared/bridge.ts";
import { takeModelName } from "../../shared/catalog/names.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { ProviderInfo } from "../../shared/connections.ts";
import type { HeldFolder, ProjectView } from "../../shared/folder.ts";
import type { Take } from "../../shared/records.ts";
import {
  agentOverrunMessage,
  generationToast,
  newsOfMany,
  newsTopic,
  shotNumberOf,
} from "../ui/wording/takes.ts";
import { setFolderSnapshot } from "./folder.ts";
import { keep } from "./keep.ts";
import { firstFrame } from "./late.tsx";
import { byMark } from "./marks.ts";
import { createModuleStore, type ModuleStore } from "./moduleStore.ts";
import { applyWindowLanguage } from "./words.ts";

/** What main last said, for every screen, and the toasts. Only the tops of screens read all of it. */

export type ToastTone = "ok" | "info" | "caution" | "error";

export interface ToastAction {
  label: string;
  run(): void;
}

export interface Toast {
  id: number;
  text: string;
  /** A provider's own words, which the creator may have hidden. */
  answer?: string | undefined;
  tone: ToastTone;
  action?: ToastAction;
  /** What it says of how many takes: a batch would cover the window otherwise. */
  takes?: { topic: string; count: number };
}

interface StoreState {
  info: AppInfo;
  project: ProjectView | null;
  providers: ProviderInfo[];
  /** Null until it is read for the first time. */
  catalog: Catalog | null;
  /** The newest last. */
  toasts: Toast[];
  /** The folder that another desk writes, while the creator is asked about it. */
  held: HeldFolder | null;
}

/** They stay the same for as long as the window lives. */
interface StoreActions {
  chooseLanguage(preference: LanguagePreference): Promise<void>;
  chooseHideAccount(on: boolean): Promise<void>;
  choosePreviews(on: boolean): Promise<void>;
  setProject(view: ProjectView | null): void;
  refreshProviders(): Promise<void>;
  setProviders(providers: ProviderInfo[]): void;
  refreshCatalog(refresh?: boolean): Promise<void>;
  /** Answers how to take it away before its time. */
  toast(text: string, tone?: ToastTone, action?: ToastAction): () => void;
  dismissToast(id: number): void;
  setHeld(folder: HeldFolder | null): void;
}

export type StoreValue = StoreState & StoreActions;

const TOASTS = 4;
const TOAST_MS = 3600;
/** For what the creator has to read, or may press. */
const LONG_TOAST_MS = 7000;
/** By then main has tried every connection. */
const PROVIDERS_AGAIN_MS = 4000;

const newToastId = (): number => Date.now() + Math.random();

/** Then none goes: its press would be gone before the creator has pressed it. */
const isKeyboardOnToasts = (): boolean =>
  document.querySelector(`${byMark("toasts")} :focus`) !== null;

interface Store extends Pick<ModuleStore<StoreValue>, "get" | "use"> {
  /** Follows main until the function that it answers is called. */
  follow(): () => void;
}

export function createStore(boot: BootSnapshot): Store {
  const { info, project, providers, catalog } = boot;
  const actions: StoreActions = {
    async chooseLanguage(languagePreference) {
      const language = await mivo.setLanguage(languagePreference);
      // First, since of two quick choices the words of the second may be there before those of the first.
      changeInfo({ language, languagePreference });
      await applyWindowLanguage(language);
    },
    async chooseHideAccount(on) {
      changeInfo({ hideAccount: await mivo.setHideAccount(on) });
    },
    async choosePreviews(on) {
      changeInfo({ previews: await mivo.setPreviews(on) });
    },
    setProject(view) {
      const project = keep(store.get().project, view);
      // The snapshot first: whoever reads it after a landing sees the new revision.
      setFolderSnapshot(project);
      change({ project });
    },
    async refreshProviders() {
      actions.setProviders(await mivo.providers());
    },
    setProviders: (list) => change({ providers: list }),
    async refreshCatalog(refresh) {
      change({ catalog: await mivo.catalog(refresh) });
    },
    toast(text, tone = "info", action) {
      const id = newToastId();
      show({ id, text, tone, ...(action && { action }) });
      return () => actions.dismissToast(id);
    },
    dismissToast: (id) => change({ toasts: store.get().toasts.filter((toast) => toast.id !== id) }),
    setHeld: (held) => change({ held }),
  };
  const store = createModuleStore<StoreValue>({
    info,
    project,
    providers,
    catalog,
    toasts: [],
    held: null,
    ...actions,
  });

  /** What main repeats changes nothing, and draws nothing again. */
  function change(members: Partial<StoreState>): void {
    const before = store.get();
    const after = keep(before, { ...before, ...members });
    if (after !== before) store.set(after);
  }

  const changeInfo = (members: Partial<AppInfo>): void =>
    change({ info: { ...store.get().info, ...members } });

  const leaving = new Map<number, ReturnType<typeof setTimeout>>();

  /**
   * In the place of the toast with its id, if that is still there, and for its whole time again. What is told once more
   * comes in place of the last time.
   */
  function show(toast: Toast): void {
    const { id, text, tone, action } = toast;
    const toasts = store.get().toasts.filter((one) => one.id === id || one.text !== text);
    const isThere = toasts.some((one) => one.id === id);
    change({
      toasts: isThere
        ? toasts.map((one) => (one.id === id ? toast : one))
        : [...toasts.slice(1 - TOASTS), toast],
    });
    const leaveIn = (ms: number): void => {
      clearTimeout(leaving.get(id));
      leaving.set(id, setTimeout(leave, ms));
    };
    const leave = (): void => {
      leaving.delete(id);
      if (isKeyboardOnToasts()) leaveIn(TOAST_MS);
      else actions.dismissToast(id);
    };
    const isLong = action !== undefined || tone === "error" || tone === "caution";
    leaveIn(isLong ? LONG_TOAST_MS : TOAST_MS);
  }

  /** How each take stood when main last told of it: it tells every write of a record. */
  const told = new Map<string, Take["status"]>();

  function tellOfTake(take: Take): void {
    const { project, catalog, toasts } = store.get();
    const known = project?.generations.find(({ id }) => id === take.id);
    const before = told.get(take.id) ?? known?.status;
    told.set(take.id, take.status);
    if (take.status === before) return;
    const model = takeModelName(take, catalog ?? undefined);
    const topic = newsTopic(take, model);
    if (topic === undefined) return;
    const shown = toasts.find(({ takes }) => takes?.topic === topic);
    const count = (shown?.takes?.count ?? 0) + 1;
    const shot = shotNumberOf(project?.productions ?? [], take);
    const news = count > 1 ? newsOfMany(take, count, model) : generationToast(take, model, shot);
    if (news) show({ id: shown?.id ?? newToastId(), ...news, takes: { topic, count } });
  }

  return {
    get: store.get,
    use: store.use,
    follow() {
      // What can't be read stays as it is.
      const quietly = (reading: Promise<void>): void => void reading.catch(() => {});
      // Main takes this for a start that went well: a show whose page can't be drawn must not be opened at the next one.
      quietly(firstFrame.then(() => mivo.appInfo()).then((read) => change({ info: read })));
      quietly(actions.refreshProviders());
      quietly(actions.refreshCatalog());
      const again = setTimeout(() => quietly(actions.refreshProviders()), PROVIDERS_AGAIN_MS);
      const subscriptions = [
        mivo.onProviders(actions.setProviders),
        mivo.onCatalog((read) => change({ catalog: read })),
        mivo.onAgent((event) => {
          if ("beyond" in event && event.beyond) {
            actions.toast(agentOverrunMessage(event.beyond), "caution");
          }
        }),
        mivo.onProject(actions.setProject),
        mivo.onGeneration(tellOfTake),
      ];
      return () => {
        clearTimeout(again);
        for (const end of subscriptions) end();
      };
    },
  };
}

const StoreContext = createContext<StoreValue | null>(null);
const ToastContext = createContext<StoreValue["toast"]>(() => () => {});

export function StoreProvider({ boot, children }: { boot: BootSnapshot; children: ReactNode }) {
  const [store] = useState(() => createStore(boot));
  useEffect(() => store.follow(), [store]);
  return (
    <ToastContext value={store.get().toast}>
      <StoreContext value={store.use()}>{children}</StoreContext>
    </ToastContext>
  );
}

export function useStore(): StoreValue {
  const store = useContext(StoreContext);
  if (!store) throw new Error("StoreProvider missing");
  return store;
}

/** For what is drawn many times on a page: no news draws it again. */
export const useToast = (): StoreValue["toast"] => useContext(ToastContext);

/** For screens that exist only with a show. */
export function useProject(): ProjectView {
  const { project } = useStore();
  if (!project) throw new Error("No project open");
  return project;
}
