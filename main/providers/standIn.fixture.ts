import { afterAll, beforeEach } from "vitest";
import { type Mock, startMock } from "../../mock/server.ts";
import type { ProviderContext } from "./contracts.ts";
import { type HostedProvider, mockEndpoints } from "./hosts.ts";

/** Nobody answers there. A port that was free a moment ago may be another test's by now; none is given this one. */
export const NOBODY = "http://127.0.0.1:2";

/** A stand-in for a service that serves the tests of one file; each finds it without requests of the others. */
export async function standIn(
  service: HostedProvider,
): Promise<{ mock: Mock; ctx: ProviderContext }> {
  const mock = await startMock();
  beforeEach(() => {
    mock.requests.length = 0;
    mock.work.length = 0;
  });
  afterAll(() => mock.close());
  return { mock, ctx: { key: "key", base: mockEndpoints(mock.origin)[service] } };
}
