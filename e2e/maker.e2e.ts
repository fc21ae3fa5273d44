// What the creator sends to the maker: notes, and usage counts.
import { beforeAll, expect, test, vi } from "vitest";
import type { Mock } from "../mock/server.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

const home = makeHome();
let mock: Mock;
let desk: Desk;

beforeAll(async () => {
  mock = await home.startServices();
  vi.stubEnv("MIVO_STATS_SINK", `${mock.origin}/counts`);
  vi.stubEnv("MIVO_NOW", "2026-03-10T12:00:00");
  desk = await home.openDesk();
});

const months = () => mock.requests.filter(({ operation }) => operation === "month");

test("a note goes from its sheet to the service, and its answer is read there", async () => {
  const { page } = desk;
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await press("Feedback");
  await page.getByRole("radio", { name: "An idea" }).click();
  await page.getByLabel("Your note", { exact: true }).fill("More fog.");
  await page.getByLabel("Include this Mac’s details").check();
  await press("Send");
  await page.getByRole("heading", { name: /^Answer/ }).waitFor();
  await expect.poll(async () => (await desk.call("feedback")).unseen).toBe(0);
  const [sent] = mock.requests.filter(({ operation }) => operation === "note");
  expect(sent?.body).toMatchObject({
    kind: "idea",
    text: "More fog.",
    details: { room: "welcome" },
  });
  await press("Close");
});

test("a note's answer, and a month that waits for a look, meet the creator at the next start", async () => {
  const { note } = await desk.call("sendFeedback", {
    kind: "idea",
    text: "More rain.",
    from: "menu",
    room: "welcome",
    details: true,
  });
  expect(note.delivery).toBe("sent");
  expect(await desk.call("statsPreview")).toMatchObject({ month: "2026-03" });
  expect(await desk.call("statsChoose", { on: true, source: "connections" })).toMatchObject({
    on: true,
    mode: "ask",
  });
  await desk.quit();

  vi.stubEnv("MIVO_NOW", "2026-04-10T12:00:00");
  desk = await home.openDesk();
  await expect.poll(async () => (await desk.call("feedback")).unseen).toBe(1);
  await expect.poll(async () => (await desk.call("stats")).waiting?.month).toBe("2026-03");
  const { waiting } = await desk.call("stats");
  const id = waiting?.id ?? "";
  const shown = await desk.call("statsBytes", id);
  expect(months()).toEqual([]);

  await desk.call("statsReview", id, true);
  const outcome = async () => (await desk.call("stats")).receipts.map((one) => one.outcome);
  await expect.poll(outcome).toEqual(["accepted"]);
  const [month, ...more] = months();
  expect(JSON.stringify(month?.body, null, 2)).toBe(shown?.body);
  expect(month?.headers["content-length"]).toBe(String(shown?.body.length));
  expect(more).toEqual([]);
});
