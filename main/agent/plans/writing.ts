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

/** The last line of a request is the shape of its answer. */
export function writingPlan(
  context: TaskContext,
  task: WritingTask,
  request: readonly string[],
  maxTokens: number,
): WriterPlan {
  const shots = task === "episode" || task === "rewrite";
  const perLength = shots ? Math.ceil(showOf(context).targetSec * SHOW_TOKENS_PER_SECOND) : 0;
  return {
    json: true,
    minTokens: Math.min(maxTokens, Math.max(AGENT_MIN_ANSWER[task], perLength)),
    maxTokens,
    messages: [
      { role: "system", content: `${instructions(context)}\n\n${request.join("\n")}` },
      { role: "user", content: material(context) },
    ],
  };
}
