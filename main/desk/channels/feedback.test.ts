/*
 * Runs two desks in turn on one profile against a mock server, to show that a note sent by the
 * first gets its answer noticed by the second.
 */
import { expect, onTestFinished, test } from "vitest";
import { startMock } from "../../../mock/server.ts";
import { EVENTS } from "../../../shared/bridge.ts";
import { startDesk, tempFolder } from "../desk.fixture.ts";

test("an answer that came while the desk was closed is news as soon as the creator is back", async () => {
  const mock = await startMock();
  onTestFinished(mock.close);
  const profile = tempFolder();
  const env = { MIVO_MOCK_PROVIDERS: mock.origin };
  const first = await startDesk({ profile, env });
  const draft = { kind: "idea", text: "Rain.", from: "bar", room: "cut", details: true } as const;
  const { note } = await first.call("sendFeedback", draft);
  expect(note.delivery).toBe("sent");
  // The first desk is told that it quits before a second one opens the same profile.
  first.shell.events.emit("willQuit");

  const { shell, call, told } = await startDesk({ profile, env });
  expect(await call("feedback")).toMatchObject({ unseen: 0 });
  // Coming to the front sets off the look for answers; leaving again right away lets the news
  // arrive while the window is in the back.
  shell.windows()[0]?.events.emit("focus");
  shell.windows()[0]?.events.emit("blur");
  await expect.poll(() => told(EVENTS.onFeedback)).toMatchObject([{ unseen: 1 }]);
  expect(shell.notify.mock.lastCall?.[0].title).toBe("Your note has an answer");
  expect(await call("seenFeedback", note.id)).toMatchObject({ unseen: 0 });
  expect(await call("deleteFeedback", note.id)).toMatchObject({ note: null, state: { notes: [] } });
});
