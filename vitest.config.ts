import { defineConfig } from "vitest/config";

/**
 * For every test: a busy machine may take long over a film, and only what hangs is to end here. What
 * a test waits for it polls by `expect.poll`, since `vi.waitFor` gives up after a second.
 */
export const LIMITS = {
  testTimeout: 600_000,
  hookTimeout: 600_000,
  expect: { poll: { timeout: 120_000 } },
  // A browser that falls over once where nobody watches keeps no work from landing: a fault fails
  // twice. What needed a second try is named at the end of the run.
  retry: process.env.CI ? 1 : 0,
};

export default defineConfig({
  test: {
    ...LIMITS,
    include: ["**/*.test.ts"],
    exclude: ["**/node_modules/**", "dist/**", "e2e/**"],
  },
});
