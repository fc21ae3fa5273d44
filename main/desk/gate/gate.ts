import type { Call, InvokeChannel } from "../../../shared/bridge.ts";
import { type FolderAccess, mayWrite } from "../../../shared/folderAccess.ts";
import type { TakeKind } from "../../../shared/records.ts";
import { fits, type Rule } from "../../../shared/rules.ts";

/** Every call of the window is judged here before its handler runs: what it brings, and which folder it writes. */

/** What a rule may ask of the desk. */
export interface GateContext {
  /** Whether the open folder holds a show. */
  show(): boolean;
  /** The kind of a model in the catalog. */
  modelKind(key: string): TakeKind | undefined;
}

export interface GateFacts {
  folder(): FolderAccess;
  context: GateContext;
  /** A release build. */
  packaged: boolean;
}

/** "new" does not exist yet, and "outside" lies outside the open folder. */
export type WrittenFolder = "open" | "new" | "outside";

export type GateRule =
  | { kind: "always" | "dev"; name: string }
  /** Changes no project folder. */
  | { kind: "read"; name: string; accepts(args: readonly unknown[]): boolean }
  | {
      kind: "classify";
      name: string;
      folder: WrittenFolder;
      accepts(args: readonly unknown[], context: GateContext): boolean;
    };

export type GateRefusal = "invalid_payload" | "dev_only" | NonNullable<ReturnType<typeof mayWrite>>;

export function judge(
  rule: GateRule,
  args: readonly unknown[],
  facts: GateFacts,
): GateRefusal | null {
  switch (rule.kind) {
    case "always":
      return null;
    case "dev":
      return facts.packaged ? "dev_only" : null;
    case "read":
      return rule.accepts(args) ? null : "invalid_payload";
    case "classify":
      if (!rule.accepts(args, facts.context)) return "invalid_payload";
      return rule.folder === "open" ? (mayWrite(facts.folder()) ?? null) : null;
  }
}

type Answer<C extends Call> = (...args: Parameters<C>) => ReturnType<C> | Promise<ReturnType<C>>;

/** Answers the window's calls on a channel. */
export type Handle = <C extends Call>(channel: InvokeChannel<C>, answer: Answer<C>) => void;

export interface Gate {
  handle: Handle;
  /** The name of each registered channel's rule. */
  rules: ReadonlyMap<string, string>;
}

export function createGate(
  facts: GateFacts,
  ruleOf: (channel: string) => GateRule,
  register: (channel: string, answer: (...args: unknown[]) => unknown) => void,
): Gate {
  const rules = new Map<string, string>();
  return {
    rules,
    handle<C extends Call>(channel: InvokeChannel<C>, answer: Answer<C>) {
      if (rules.has(channel)) throw new Error(`${channel} is registered twice`);
      const rule = ruleOf(channel);
      rules.set(channel, rule.name);
      register(channel, (...args) => {
        const refusal = judge(rule, args, facts);
        if (refusal) throw new Error(refusal);
        // The rule has judged them.
        return answer(...(args as Parameters<C>));
      });
    },
  };
}

/** A call that changes no project folder. */
export const read = (name: string, args: Rule): GateRule => ({
  kind: "read",
  name,
  accepts: (given) => fits(args, given),
});

/** A call that writes a folder: the open one, where no other is named. */
export const writes = (name: string, args: Rule, folder: WrittenFolder = "open"): GateRule => ({
  kind: "classify",
  name,
  folder,
  accepts: (given) => fits(args, given),
});
