import { expect, it } from "vitest";
import type { Table } from "./lookup.ts";

const FORM = /_(one|other)$/;
/** Numbers and web addresses have colons of their own. */
const COLON = /[^\u00a0]:(?!\d|\/\/)/;
const HIGH_SIGNS = /[^\u202f][;?!](?!\w)/;
const QUOTES = /«[^\u00a0]|[^\u00a0]»|["“”']/;

const marks = (text = "") => [...new Set(text.match(/\{\{\w+\}\}|<\/?\w+>/g))].sort();

/** Every text of a table under its key. */
function textsOf(table: Table, group = ""): Map<string, string> {
  return new Map(
    Object.entries(table).flatMap(([name, entry]) =>
      typeof entry === "string" ? [[group + name, entry]] : [...textsOf(entry, `${group}${name}.`)],
    ),
  );
}

/** What holds for the string tables of any process. */
export function testTables(inEnglish: Table, inFrench: Table): void {
  const english = textsOf(inEnglish);
  const french = textsOf(inFrench);

  it("hold the same keys in the same order", () => {
    expect([...french.keys()]).toEqual([...english.keys()]);
  });

  it("ask for the same placeholders and tags in both languages", () => {
    const differing = [...english].filter(
      ([key, text]) => String(marks(text)) !== String(marks(french.get(key))),
    );
    expect(differing).toEqual([]);
  });

  it("give a plural both its forms, and no text without a form", () => {
    const forms = [...english.keys()].filter((key) => FORM.test(key));
    const bases = [...new Set(forms.map((key) => key.replace(FORM, "")))];
    expect(forms).toEqual(bases.flatMap((base) => [`${base}_one`, `${base}_other`]));
    expect(bases.filter((base) => english.has(base))).toEqual([]);
  });

  it("keep the spaces and signs of French typography", () => {
    const faults = [...french].filter(([, text]) =>
      [COLON, HIGH_SIGNS, QUOTES].some((rule) => rule.test(text)),
    );
    expect(faults).toEqual([]);
  });
}
