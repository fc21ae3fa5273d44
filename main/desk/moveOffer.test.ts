/*
 * Runs offerMove against a fake shell, with one row for each way that the offer can end. The
 * promise must answer false, not fail, when the move throws.
 */
import { expect, test } from "vitest";
import { createFakeShell } from "../shell/fake.fixture.ts";
import { offerMove } from "./moveOffer.ts";

const refused = () => {
  throw new Error("another Mivo runs there");
};

// The number is the index of the pressed button: 0 moves, 1 declines. The last row would move if
// it were asked.
test.each([
  ["moves", false, 0, () => true, true],
  ["stays when the creator prefers it", false, 1, () => true, false],
  ["stays when it can't be moved", false, 0, refused, false],
  ["is asked nothing among the applications", true, 0, () => true, false],
])("a misplaced Mivo %s", async (_, isThere, answer, move, moves) => {
  const shell = createFakeShell();
  shell.inApplicationsFolder.mockReturnValue(isThere);
  shell.message.mockResolvedValue(answer);
  shell.moveToApplicationsFolder.mockImplementation(move);
  expect(await offerMove(shell)).toBe(moves);
  expect(shell.message).toHaveBeenCalledTimes(isThere ? 0 : 1);
});
