/** What an address says of the machine behind it. */

export const parseAddress = (address: string, from?: URL): URL | undefined =>
  URL.canParse(address, from?.href) ? new URL(address, from) : undefined;

/** Empty when the address does not parse. */
export const originOf = (address: string): string => parseAddress(address)?.origin ?? "";

export const sameOrigin = (address: string, origin: string): boolean =>
  parseAddress(address)?.origin === origin;

const LOOPBACK: readonly string[] = ["127.0.0.1", "localhost", "[::1]"];

export const isLoopback = (host: string): boolean => LOOPBACK.includes(host);

/** The origin of a service that runs on this machine without encryption, as a test service does. */
export function plainOrigin(base: string): string | undefined {
  const address = parseAddress(base);
  return address?.protocol === "http:" && isLoopback(address.hostname) ? address.origin : undefined;
}
