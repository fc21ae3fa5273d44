import { expect, test, vi } from "vitest";
import { take as takeRecord } from "../../shared/takes/takes.fixture.ts";
import { desk, MP4, said } from "./runner.fixture.ts";

vi.mock("./outputs.ts", async (original) => ({
  ...(await original<typeof import("./outputs.ts")>()),
  newLook: () => ({ left: 2.5 * MP4.length }),
}));

test("what is more than one look through a folder reads lands with the next", async () => {
  const { runner, store } = desk({});
  const ids = ["gen_1", "gen_2", "gen_3", "gen_4", "gen_5"];
  for (const id of ids) {
    store.writeMedia("lab", `${id}.mp4`, MP4);
    store.saveGeneration(takeRecord({ id, kind: "video", status: "running" }));
  }
  const landed = () => ids.filter((id) => store.generation(id)?.status === "succeeded").length;
  runner.resume(store);
  expect([landed(), runner.behind(store).size]).toEqual([2, 3]);
  runner.resume(store, runner.behind(store));
  expect([landed(), runner.behind(store).size]).toEqual([4, 1]);
  runner.resume(store, runner.behind(store));
  expect([landed(), runner.behind(store).size]).toEqual([5, 0]);
  expect(said(store.generation("gen_5"))).toBe("succeeded · 0.1 by estimate");
});
