import { describe, expect, it } from "vitest";
import { textsOf } from "../../shared/lookup.ts";
import { enMain } from "./en.ts";
import { frMain } from "./fr.ts";

const english = textsOf(enMain);
const french = textsOf(frMain);
const FORM = /_(one|other)$/;
const placeholders = (text = "") => [...new Set(text.match(/\{\{\w+\}\}/g))].sort();

describe("the string tables", () => {
  it("hold the same keys in the same order", () => {
    expect([...french.keys()]).toEqual([...english.keys()]);
  });

  it("ask for the same placeholders in both languages", () => {
    const differing = [...english].filter(
      ([key, text]) => String(placeholders(text)) !== String(placeholders(french.get(key))),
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
    const colon = /[^\u00a0]:/;
    const highSigns = /[^\u202f][;?!]/;
    const quotes = /«[^\u00a0]|[^\u00a0]»|["“”']/;
    const faults = [...french].filter(
      ([key, text]) =>
        key !== "menu.questionsUrl" && [colon, highSigns, quotes].some((rule) => rule.test(text)),
    );
    expect(faults).toEqual([]);
  });
});
