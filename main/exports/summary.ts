/*
 * Composes the summary as a list of lines that `keptSummary` joins at the end. The head gives the
 * count, the total spent and the labelling notes; then `section` adds a block for each take, in
 * the order of `kept`. A block names the provenance document by the take's `base`, the same name
 * that the export plan gives that file.
 */
import { providerName } from "../../shared/catalog/providers.ts";
import { round } from "../../shared/money.ts";
import { countedUsd, shownTakeUsd } from "../../shared/takes/money.ts";
import { spentText } from "../strings/amounts.ts";
import { tm } from "../strings/lookup.ts";
import type { KeptTake } from "./kept.ts";
import { costCode } from "./provenance.ts";

/** The page that tells, in Markdown, which takes an export holds. */

/** Two spaces before the end keep a line from running on into the next. */
const inLines = (lines: readonly string[]): string => lines.join("  \n");

function modelLine({ take }: KeptTake): string {
  const route =
    take.provider === "openrouter"
      ? tm("export.kept.viaOpenRouter")
      : tm("export.kept.direct", { provider: providerName(take.provider ?? "") });
  // A take without a counted amount is shown at zero, and the words in brackets tell whether the
  // amount is billed, estimated or a copy's.
  const cost = `${spentText(countedUsd(take) ?? 0)} (${tm(`export.kept.cost.${costCode(take)}`)})`;
  return `${tm("export.kept.model")}: ${take.modelLabel} · ${route} · ${cost}`;
}

/**
 * A loose shot goes before a production. With neither there is no line at all, hence an array to
 * spread. A production without a code gives just its title, else for example "Rain · 2.4".
 */
function placeLine({ place: { production, code, loose } }: KeptTake): string[] {
  if (loose) return [`${tm("export.kept.looseShot")}: ${loose.name}`];
  if (!production) return [];
  const shot = [production.title, code].filter(Boolean).join(" · ");
  return [`${tm("export.kept.madeFor")}: ${shot}`];
}

function section(kept: KeptTake): string[] {
  const { take, file, base } = kept;
  const { verdictAt, importedFrom } = take;
  // Line ends are made alike before the split, so "a\r\nb" and "a\rb" both give two lines and no
  // stray carriage return ends up in the page.
  const prompt = take.prompt.replace(/\r\n?/g, "\n").trim().split("\n");
  return [
    "",
    `## ${file ?? base}`,
    "",
    inLines([
      modelLine(kept),
      ...(verdictAt ? [`${tm("export.kept.kept")}: ${verdictAt.slice(0, 10)}`] : []),
      ...placeLine(kept),
      ...(importedFrom ? [tm("export.kept.broughtIn")] : []),
      ...(file === null ? [tm("export.kept.missing")] : []),
    ]),
    "",
    `${tm("export.kept.prompt")}: ${inLines(prompt)}`,
    "",
    `${tm("export.kept.provenance")}: ${base}.provenance.json`,
  ];
}

/**
 * Both kinds are those that the provenance document writes as "real_person", so the notice and the
 * documents agree.
 */
const showsRealPerson = ({ references }: KeptTake): boolean =>
  references.some(({ likeness: { kind } }) => kind === "cast" || kind === "declared");

export function keptSummary(
  kept: readonly KeptTake[],
  { channel, sample }: { channel: string; sample: boolean },
): string {
  // The sum is rounded once, after the last take, so that small amounts don't each lose their
  // fraction.
  const spent = round(kept.reduce((usd, { take }) => usd + shownTakeUsd(take), 0));
  const lines = [
    `# ${tm("export.kept.heading", { channel })}`,
    "",
    tm("export.kept.count", { count: kept.length }),
    "",
    tm("export.kept.spent", { amount: spentText(spent) }),
    "",
    tm("export.kept.madeWithAi"),
    tm("export.kept.labelTitle"),
    `- ${tm("export.kept.labelTiktok")}`,
    `- ${tm("export.kept.labelYoutube")}`,
    `- ${tm("export.kept.labelInstagram")}`,
    ...(kept.some(showsRealPerson) ? ["", tm("export.kept.realPeople")] : []),
    "",
    tm(sample ? "export.kept.noteStudio" : "export.kept.note"),
    ...kept.flatMap(section),
  ];
  return `${lines.join("\n")}\n`;
}
