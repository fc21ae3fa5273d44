import { defineConfig } from "vitest/config";
import { LIMITS } from "./vitest.config.ts";

// Runs of the built desk in a real browser window, each with a profile of its own.
export default defineConfig({
  test: {
    ...LIMITS,
    include: ["e2e/**/*.e2e.ts"],
    globalSetup: "e2e/setup.ts",
    setupFiles: "e2e/display.ts",
    // Each desk is a browser with its own processes: more of them at once only wait for one another.
    maxWorkers: "50%",
    // The shell's own panels are drawn with their styles.
    css: true,
  },
});
