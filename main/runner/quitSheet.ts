import { dayKeeper, providerName } from "../../shared/catalog/providers.ts";
import type { Take } from "../../shared/records.ts";
import { isOnItsWay } from "../../shared/takes/money.ts";
import type { MessageBox } from "../shell/types.ts";
import type { Translate } from "../strings/lookup.ts";
import { isUnsent } from "./endings.ts";

/** What quitting now would leave behind, and how the creator is asked about it. */

interface RunCounts {
  paid: number;
  free: number;
}

export interface DeskWork {
  /** The open folder's takes: none without a folder, null when they can't be read. */
  open: Take[] | null;
  /** The takes that the runner sends or polls now, in any folder. */
  active: Take[];
  /** The takes that were made and are not in their folder yet, by their ids. */
  unsaved: string[];
  /** How many of the writer's answers no disk took yet. */
  answers: number;
  runs: RunCounts;
}

export interface WorkSummary {
  sending: number;
  developing: number;
  /** Made, and gone with the quit. */
  unsaved: number;
  /** Written, and gone with the quit. */
  answers: number;
  /** The providers of the developing takes, by their display names. */
  holders: string[];
  /** Those of them that have a finished clip for a day alone. */
  dayKeepers: string[];
  /** Writer runs that cost money, and those that don't. */
  agents: number;
  drafts: number;
}

const isDeveloping = ({ status, remote, output }: Take): boolean =>
  status === "running" || (status === "uncertain" && remote !== undefined && output === undefined);

/** Of several records of a take the first counts. A bare number of runs stands for paid ones. */
function paidWork(
  takes: readonly Take[],
  agentRuns: RunCounts | number,
): Omit<WorkSummary, "unsaved" | "answers"> {
  const runs = typeof agentRuns === "number" ? { paid: agentRuns, free: 0 } : agentRuns;
  const seen = new Set<string>();
  const first = takes.filter(({ id }) => !seen.has(id) && seen.add(id));
  const developing = first.filter(isDeveloping);
  const providers = developing.flatMap(({ provider }) => provider ?? []);
  return {
    sending: first.filter((take) => take.status === "submitting" && !isUnsent(take)).length,
    developing: developing.length,
    holders: [...new Set(providers)].map((provider) => providerName(provider)),
    dayKeepers: [...new Set(developing.flatMap((take) => dayKeeper(take) ?? []))],
    agents: runs.paid,
    drafts: runs.free,
  };
}

/** A clip that found no room: whoever comes back later has lost it. */
const waitsADay = (take: Take): boolean =>
  take.errorCode === "not_saved" && dayKeeper(take) !== undefined;

export function quitWork({ open, active, unsaved, answers, runs }: DeskWork): WorkSummary {
  const polled = new Set(active.map(({ id }) => id));
  // An uncertain take whose job nobody asks about any more is not developing.
  const inFolder = (open ?? []).filter(
    (take) => take.status !== "uncertain" || polled.has(take.id) || waitsADay(take),
  );
  const takes = [...inFolder, ...active].filter(({ id }) => !unsaved.includes(id));
  return { ...paidWork(takes, runs), unsaved: unsaved.length, answers };
}

const anyPaidWork = ({ sending, developing, unsaved, answers, agents }: WorkSummary): boolean =>
  sending + developing + unsaved + answers + agents > 0;

export const anyWork = (summary: WorkSummary): boolean =>
  anyPaidWork(summary) || summary.drafts > 0;

/** For sheets whose first button is the safe answer: Return presses it, and dismissing answers none. */
export const SAFE_FIRST = { defaultId: 0, cancelId: -1 } as const;

/** `list` joins names in the desk's language. */
export function quitSheet(
  summary: WorkSummary,
  tm: Translate,
  list: (names: string[]) => string,
): Omit<MessageBox, "type"> {
  const { sending, developing, holders, dayKeepers, unsaved, answers, agents, drafts } = summary;
  const withinADay =
    dayKeepers.length > 0 ? ` ${tm("quit.withinADay", { providers: list(dayKeepers) })}` : "";
  const lines = [
    unsaved > 0 && tm("quit.unsaved", { count: unsaved }),
    answers > 0 && tm("quit.answers", { count: answers }),
    developing > 0 &&
      tm("quit.developing", { count: developing, providers: list(holders) }) + withinADay,
    sending > 0 && tm("quit.sending", { count: sending }),
    agents > 0 && tm("quit.agents", { count: agents }),
    drafts > 0 && tm("quit.drafts", { count: drafts }),
  ];
  return {
    message: tm(anyPaidWork(summary) ? "quit.title" : "quit.titleFree"),
    detail: lines.filter((line) => line !== false).join("\n\n"),
    buttons: [tm("quit.keep"), tm("quit.quit")],
    ...SAFE_FIRST,
  };
}

/* Restarting to update */

/** A take that a restart would leave uncertain, or that nothing would pick up again. */
const wouldBeCut = (take: Take): boolean =>
  take.status === "submitting" || (isOnItsWay(take) && take.remote === undefined);

const paidWorkRunning = (work: {
  generations: readonly Take[] | null;
  tracked: number;
  agentRuns: number;
}): boolean =>
  work.generations === null ||
  work.tracked > 0 ||
  work.agentRuns > 0 ||
  work.generations.some(wouldBeCut);

export const restartWouldCut = ({ open, active, unsaved, answers, runs }: DeskWork): boolean =>
  unsaved.length + answers > 0 ||
  paidWorkRunning({
    generations: open,
    tracked: active.length,
    agentRuns: runs.paid + runs.free,
  });
