/*
 * Writes answer files into a temporary profile and asks which folders count as answered. Only the
 * two known values do; an unknown value, torn JSON, a missing file and an id that is no record id
 * don't.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { series } from "../store/commands/commands.fixture.ts";
import { createSessions } from "./sessionAnswers.ts";

test("the question before the first spending is answered by the creator, or by a show", () => {
  const profile = mkdtempSync(join(tmpdir(), "mivo-session-"));
  onTestFinished(() => rmSync(profile, { recursive: true, force: true }));
  mkdirSync(join(profile, "session"));
  const answers = {
    prj_none: '{"spending":"none"}',
    prj_budget: '{"spending":"budget","more":1}',
    prj_other: '{"spending":"later"}',
    prj_torn: "{",
  };
  for (const [id, text] of Object.entries(answers)) {
    writeFileSync(join(profile, "session", `${id}.json`), text);
  }
  // Lies one level above `session`, where the id `../prj_outside` would lead if it were joined to
  // the path unchecked.
  writeFileSync(join(profile, "prj_outside.json"), answers.prj_none);

  const { show, ...file } = series().file();
  const sessions = createSessions(profile);
  const answered = [...Object.keys(answers), "prj_missing", "../prj_outside"].filter((id) =>
    sessions.spendingAnswered({ ...file, id }),
  );
  expect(answered).toEqual(["prj_none", "prj_budget"]);
  // The member `more` is gone, because `read` builds its answer from `spending` alone.
  expect(sessions.read("prj_budget")).toEqual({ spending: "budget" });
  expect(show && sessions.spendingAnswered({ ...file, show })).toBe(true);
});
