import type { Shell } from "../shell/types.ts";
import { tm } from "../strings/lookup.ts";

/**
 * Offers a desk that runs where it can't update itself its place among the applications. Answers whether it moves:
 * then it starts again from there.
 */
export async function offerMove(shell: Shell): Promise<boolean> {
  if (shell.inApplicationsFolder()) return false;
  const answer = await shell.message(null, {
    type: "question",
    message: tm("move.title"),
    detail: tm("move.detail"),
    buttons: [tm("move.move"), tm("move.notNow")],
    cancelId: 1,
  });
  try {
    return answer === 0 && shell.moveToApplicationsFolder();
  } catch {
    return false;
  }
}
