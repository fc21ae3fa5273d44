/*
 * Checks that quitting takes readiness back at once, while the ending itself is still under way.
 */
import { expect, test, vi } from "vitest";
import { createLifeCycle } from "./lifeCycle.ts";

test("an application that ends is not ready for what has only just loaded", async () => {
  // A signal to this process ends the tests, not the application.
  const signals = vi.spyOn(process, "on").mockReturnThis();
  const life = createLifeCycle({
    windows: () => [],
    start: async () => {},
    // Never settles, so the `process.exit()` that waits for the end is not reached.
    end: () => new Promise(() => {}),
  });
  signals.mockRestore();
  await new Promise<void>((resolve) => life.on("ready", resolve));
  expect(life.isReady()).toBe(true);
  life.quit();
  expect(life.isReady()).toBe(false);
});
