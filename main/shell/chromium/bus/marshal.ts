/** Values on the desktop's message bus (D-Bus): bytes whose layout a signature tells. */

/** A value that carries its own signature. */
export class Variant {
  /**
   * One complete type, since `put` and `take` handle a single value by it.
   */
  readonly signature: string;
  readonly value: BusValue;
  constructor(signature: string, value: BusValue) {
    this.signature = signature;
    this.value = value;
  }
}

/** Bytes ("ay") are a Uint8Array, structures and other arrays are lists, dictionaries lists of pairs. */
export type BusValue = string | number | boolean | Uint8Array | Variant | readonly BusValue[];

/**
 * A value starts at a multiple of this many bytes. For numbers and booleans it is their size as
 * well, which `put` and `take` rely on.
 */
const ALIGNMENT: Readonly<Record<string, number>> = {
  y: 1,
  g: 1,
  v: 1,
  b: 4,
  u: 4,
  i: 4,
  s: 4,
  o: 4,
  a: 4,
  "(": 8,
  "{": 8,
};

function alignmentOf(type: string): number {
  const alignment = ALIGNMENT[type.charAt(0)];
  if (alignment === undefined) throw new Error(`No value here has the type "${type}".`);
  return alignment;
}

/** The complete types of a signature: "a{sv}(oay)b" has three. */
function typesOf(signature: string): string[] {
  const types: string[] = [];
  let depth = 0;
  let type = "";
  for (const sign of signature) {
    type += sign;
    if (sign === "(" || sign === "{") depth++;
    if (sign === ")" || sign === "}") depth--;
    // A type ends at depth 0, but "a" only opens one: "a{sv}b" gives "a{sv}" and "b".
    if (depth > 0 || sign === "a") continue;
    types.push(type);
    type = "";
  }
  return types;
}

const inside = (type: string): string[] => typesOf(type.slice(1, -1));

export function encode(signature: string, values: readonly BusValue[]): Buffer {
  const bytes: number[] = [];

  function align(to: number): void {
    // Counted from the start of this call's bytes, so the result has to be placed at a multiple of
    // 8.
    while (bytes.length % to) bytes.push(0);
  }
  function whole(value: number, size: number): void {
    align(size);
    // Lowest byte first. `>>>` takes negative numbers too: -1 gives four bytes of 255.
    for (let i = 0; i < size; i++) bytes.push((value >>> (8 * i)) & 255);
  }
  function text(value: string, lengthSize: number): void {
    // The length counts UTF-8 bytes, without the closing zero: "é" has 2.
    const own = Buffer.from(value);
    whole(own.length, lengthSize);
    bytes.push(...own, 0);
  }
  function list(element: string, values: readonly BusValue[]): void {
    // Holds the place of the length, which is filled in once the elements are written. Padding
    // before the first element is not counted: a list of pairs at 0 has its length in bytes 0 to
    // 3, padding up to 7, and `start` at 8.
    whole(0, 4);
    const lengthAt = bytes.length - 4;
    align(alignmentOf(element));
    const start = bytes.length;
    for (const value of values) put(element, value);
    const length = bytes.length - start;
    for (let i = 0; i < 4; i++) bytes[lengthAt + i] = (length >>> (8 * i)) & 255;
  }
  function all(types: readonly string[], values: readonly BusValue[]): void {
    types.forEach((type, i) => {
      put(type, values[i] ?? "");
    });
  }
  function put(type: string, value: BusValue): void {
    // The value's own form picks the layout. Lists of bytes and variants are objects too, so they
    // must be caught before the branches for lists and structures.
    if (value instanceof Uint8Array) {
      list("y", [...value]);
    } else if (value instanceof Variant) {
      text(value.signature, 1);
      put(value.signature, value.value);
    } else if (typeof value === "string") {
      text(value, type === "g" ? 1 : 4);
    } else if (typeof value !== "object") {
      whole(Number(value), alignmentOf(type));
    } else if (type.startsWith("a")) {
      list(type.slice(1), value);
    } else {
      align(8);
      all(inside(type), value);
    }
  }

  all(typesOf(signature), values);
  return Buffer.from(bytes);
}

/** Reads what `encode` and every other speaker on a little-endian machine write. */
export function decode(signature: string, bytes: Buffer): BusValue[] {
  // Shared by the readers below: each moves it past what it has read, so they must be called in
  // the order of the bytes.
  let at = 0;

  function whole(size: number): number {
    at = Math.ceil(at / size) * size;
    at += size;
    return bytes.readUIntLE(at - size, size);
  }
  function text(lengthSize: number): string {
    const length = whole(lengthSize);
    at += length + 1;
    return bytes.toString("utf8", at - length - 1, at - 1);
  }
  function list(element: string): BusValue {
    const length = whole(4);
    // The length does not count this padding, so `end` is worked out after it.
    at = Math.ceil(at / alignmentOf(element)) * alignmentOf(element);
    const end = at + length;
    if (element === "y") {
      at = end;
      return Uint8Array.from(bytes.subarray(end - length, end));
    }
    const values: BusValue[] = [];
    while (at < end) values.push(take(element));
    return values;
  }
  function take(type: string): BusValue {
    switch (type.charAt(0)) {
      case "s":
      case "o":
        return text(4);
      case "g":
        return text(1);
      case "i":
        // Makes the number signed: 4294967295 turns back into -1.
        return whole(4) | 0;
      case "b":
        return whole(4) === 1;
      case "a":
        return list(type.slice(1));
      case "v": {
        const own = text(1);
        return new Variant(own, take(own));
      }
      case "(":
      case "{":
        at = Math.ceil(at / 8) * 8;
        return inside(type).map(take);
    }
    // Left are "y" and "u", both unsigned; an unknown type throws in `alignmentOf`.
    return whole(alignmentOf(type));
  }

  return typesOf(signature).map(take);
}
