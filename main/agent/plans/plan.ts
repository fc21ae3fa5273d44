import type { AgentTask } from "../../../shared/task.ts";
import type { TaskContext, WriterPlan } from "../types.ts";
import { originalityPlan, watchPlan } from "./checks.ts";
import { planRecap, planRewrite } from "./rewrite.ts";
import { planEpisode, planShow } from "./season.ts";

/**
 * The whole request of a writer's task. It follows from its inputs alone, so that what is sent is what was priced.
 * Fails where the context lacks what the task is about.
 */
export function plan(task: AgentTask, context: TaskContext): WriterPlan {
  const { production, watch, originality } = context;
  switch (task.task) {
    case "show":
      return planShow(context);
    case "episode":
      return planEpisode(context, task.n);
    case "rewrite":
      return planRewrite(context, task);
    case "recap":
      return planRecap(context, task.productionId);
    case "watch":
      if (!watch || production?.id !== task.productionId) {
        throw new Error("A watch needs its frames.");
      }
      return watchPlan(context, watch);
    case "originality":
      return originalityPlan(context, originality ?? []);
  }
}
