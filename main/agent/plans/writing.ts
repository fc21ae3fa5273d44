import { renamedIn } from "../../../shared/show/called.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import type { AgentTask } from "../../../shared/task.ts";
import { filmInstructions } from "../prompts/film.ts";
import { seasonInstructions } from "../prompts/season.ts";
import type { TaskContext, WriterPlan } from "../types.ts";
import { material, showOf } from "./material.ts";
import { AGENT_MIN_ANSWER, SHOW_TOKENS_PER_SECOND } from "./tokens.ts";

/** What the requests of all writing tasks have in common. */

type WritingTask = Exclude<AgentTask["task"], "watch" | "originality">;

/** The writer's system text. */
function instructions(context: TaskContext): string {
  const show = showOf(context);
  return FORMATS[show.format].plan === "scenes" ? filmInstructions(show) : seasonInstructions(show);
}

/** The creator's texts and what is written by now may be older than a rename. */
const RENAMED =
  'The creator renamed some of the cast: for each earlier name that these texts still have, "renamed" gives the name of today. Whatever you write anew has the name of today; words that are to stay as they are keep theirs.';

/** The last line of a request is the shape of its answer. */
export function writingPlan(
  context: TaskContext,
  task: WritingTask,
  request: readonly string[],
  maxTokens: number,
): WriterPlan {
  const shots = task === "episode" || task === "rewrite";
  const perLength = shots ? Math.ceil(showOf(context).targetSec * SHOW_TOKENS_PER_SECOND) : 0;
  const told = material(context);
  // In JSON a line's end, or the tab before a script's name, would be a letter of the next word.
  const texts = [...request, JSON.stringify(told)].join(" ").replace(/\\[nt]/g, " ");
  const renamed = renamedIn(texts, context.characters);
  const system = [instructions(context), ...(renamed ? [RENAMED] : [])].join("\n");
  return {
    json: true,
    minTokens: Math.min(maxTokens, Math.max(AGENT_MIN_ANSWER[task], perLength)),
    maxTokens,
    messages: [
      { role: "system", content: `${system}\n\n${request.join("\n")}` },
      { role: "user", content: JSON.stringify({ ...told, renamed }) },
    ],
  };
}
