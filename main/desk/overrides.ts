/** Settings of the environment for whoever works on Mivo. A release build reads none of them. */
export interface Overrides {
  /** MIVO_MOCK_PROVIDERS: the origin of the services that stand in for the providers'. */
  mockProviders?: string;
  /** MIVO_NOW: the time at which the clock stands, in milliseconds. */
  now?: number;
  /** MIVO_COMMIT_FAULT: the process ends once so many records of a change are written. */
  commitFault?: number;
  /** MIVO_STATS_SINK: where usage counts go instead of to their service. */
  statsSink?: string;
  /** MIVO_TEST_CREW_UPDATE: every released crew has a newer version. */
  testCrewUpdate?: true;
  /** MIVO_NOTICES: a file to which desktop notices are written instead of being shown. */
  notices?: string;
}

export function readOverrides(
  env: Readonly<Record<string, string | undefined>>,
  release: boolean,
): Overrides {
  if (release) return {};
  const { MIVO_MOCK_PROVIDERS, MIVO_NOW, MIVO_COMMIT_FAULT, MIVO_STATS_SINK, MIVO_NOTICES } = env;
  const now = Date.parse(MIVO_NOW ?? "");
  const commitFault = Number(MIVO_COMMIT_FAULT || Number.NaN);
  return {
    ...(MIVO_MOCK_PROVIDERS && { mockProviders: MIVO_MOCK_PROVIDERS }),
    ...(Number.isFinite(now) && { now }),
    ...(Number.isFinite(commitFault) && { commitFault }),
    ...(MIVO_STATS_SINK && { statsSink: MIVO_STATS_SINK }),
    ...(env.MIVO_TEST_CREW_UPDATE === "1" && { testCrewUpdate: true }),
    ...(MIVO_NOTICES && { notices: MIVO_NOTICES }),
  };
}
