/*
 * Decodes one recording and encodes the result again: the values must match the list written here,
 * and the bytes the recording. Since `decode` steps over padding without looking at it, only the
 * way back proves that `encode` pads as other programs do.
 */
import { expect, test } from "vitest";
import { decode, encode, Variant } from "./marshal.ts";

// What another program put on the bus to keep a secret.
const RECORDED =
  "a500000000000000260000006f72672e667265656465736b746f702e5365637265742e4974656d2e417474726962757465" +
  "730005617b73737d000000330000000b0000006170706c69636174696f6e00040000006d69766f00000000000000000700" +
  "0000707572706f73650002000000c3a9000000000000210000006f72672e667265656465736b746f702e5365637265742e" +
  "4974656d2e4c6162656c00017300000000040000004d69766f00000000230000002f6f72672f667265656465736b746f70" +
  "2f736563726574732f73657373696f6e2f73310010000000889feee1f3fe01ae600641f7e857a2ec10000000b546d83169" +
  "72524f5abce8a38c8168f40a000000746578742f706c61696e000001000000";

test("values are laid out as other programs lay them out", () => {
  // Covers a dictionary of variants, one of them holding a dictionary itself, a structure with
  // lists of bytes, and a boolean after it.
  const signature = "a{sv}(oayays)b";
  const values = decode(signature, Buffer.from(RECORDED, "hex"));
  expect(values).toEqual([
    [
      [
        "org.freedesktop.Secret.Item.Attributes",
        new Variant("a{ss}", [
          ["application", "mivo"],
          ["purpose", "é"],
        ]),
      ],
      ["org.freedesktop.Secret.Item.Label", new Variant("s", "Mivo")],
    ],
    [
      "/org/freedesktop/secrets/session/s1",
      Uint8Array.from(Buffer.from("889feee1f3fe01ae600641f7e857a2ec", "hex")),
      Uint8Array.from(Buffer.from("b546d8316972524f5abce8a38c8168f4", "hex")),
      "text/plain",
    ],
    true,
  ]);
  expect(encode(signature, values).toString("hex")).toBe(RECORDED);
});
