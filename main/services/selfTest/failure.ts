/** A check of the self-test that did not hold; the message is its sentence. */
export class SmokeFailure extends Error {}

export function fail(sentence: string): never {
  throw new SmokeFailure(sentence);
}
