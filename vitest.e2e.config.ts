import { defineConfig } from "vitest/config";

// Runs of the built desk in a real browser window, each with a profile of its own.
export default defineConfig({
  test: {
    include: ["e2e/**/*.e2e.ts"],
    globalSetup: "e2e/setup.ts",
    setupFiles: "e2e/display.ts",
    // A busy machine may take long over a window; only what hangs is to end here.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 20_000 } },
    // The shell's own panels are drawn with their styles.
    css: true,
  },
});
