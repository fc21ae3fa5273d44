import { providerName } from "../../../shared/catalog/providers.ts";
import type { Production, Take } from "../../../shared/records.ts";
import { pastItsPrice, takeMoney } from "../../../shared/takes/money.ts";
import type { LostRun } from "../../../shared/takes/spend.ts";
import { own } from "../../../shared/values.ts";
import { oneLine, startOf, wholeWords } from "../../../shared/words.ts";
import type { BeyondReservation } from "../../../shared/writer/events.ts";
import { isWordKey, translate } from "../../app/words.ts";
import { formatNumber, formatPriceUsd, formatUsd } from "../money.ts";

/** What became of takes and writer runs, in the creator's words. */

/** Main's own sentences, in records that hold no code beside them. */
const SENTENCES = [
  [/^[^.:]{1,60} is not connected\.$/, "not_connected"],
  [/ cannot be read: no reference image is sent until it is repaired\.$/, "unreadable_cast"],
  [/^The provider returned a file that is not an image, video or audio\./, "not_media"],
  [/^The take was made \(and billed\) but could not be saved on this Mac: /, "not_saved"],
  [
    /^The take was made and saved as .*, but its record could not be written: /s,
    "record_not_written",
  ],
  [/^The app stopped while this request was being sent\./, "stopped_while_sending"],
  [/^[^:]{1,60}: could not reach the service; nothing was sent\.$/, "not_reached"],
  [/^[^:]{1,60}: the key holds characters that no request can carry; /, "unusable_key"],
] as const;

/** In upper case only, since an "ip address" is no refusal. */
const INITIALS = new RegExp(wholeWords("IP"), "u");
const SOMEONES_WORK = /intellectual property|copyright|infring|trademark/i;
const SOMEONES_FACE = /PrivacyInformation|real[ -]person|public figure|likeness/i;
/** Behind a status of 429 it tells of more than a moment to wait. */
const QUOTA = new RegExp(`${wholeWords("quota")}|RESOURCE_EXHAUSTED`, "iu");

/** A provider's error starts with its name and the status: "OpenRouter 402: …". */
export function httpStatusOf(error: string): number | undefined {
  const [, status] = /^[^:]* (\d{3}):/.exec(error) ?? [];
  return status ? Number(status) : undefined;
}

/** Main says in English that the request was refused, and not the key: here the provider's own words follow its status. */
export const asProviderPut = (error: string): string =>
  error.replace(/^(\S+) refused this request \((\d{3})\): /, "$1 $2: ");

/** What a provider's filter saw in the picture or the words, where the error tells. */
export function refusedContentKind(error: string): "ip" | "face" | undefined {
  if (INITIALS.test(error) || SOMEONES_WORK.test(error)) return "ip";
  return SOMEONES_FACE.test(error) ? "face" : undefined;
}

/** Why a provider made nothing for an account, and charged nothing, where its status tells. */
export function accountRefusal(error: string) {
  switch (httpStatusOf(error)) {
    case 401:
      return "keyRefused";
    case 402:
      return "noCredit";
    case 429:
      return QUOTA.test(error) ? "quota" : "busy";
    default:
      return undefined;
  }
}

function refusalIn(error: string) {
  const content = refusedContentKind(error);
  if (content) return `${content}Refused` as const;
  if (httpStatusOf(error) === 403) return "keyRefused";
  return accountRefusal(error) ?? "providerRefused";
}

/** What the desk itself knows of a failure. */
function ownReasonOf({ errorCode, error = "" }: Take) {
  const code = errorCode ?? SENTENCES.find(([sentence]) => sentence.test(error.trim()))?.[1];
  const key = `common:takeError.${code}` as const;
  return isWordKey(key) ? key : undefined;
}

function reasonOf(take: Take) {
  const told = take.error?.trim();
  return ownReasonOf(take) ?? (told ? (`common:takeError.${refusalIn(told)}` as const) : undefined);
}

/** The reasons that end in "Nothing was charged." */
const UNCHARGED: ReadonlySet<string> = new Set([
  "common:takeError.quota",
  "common:takeError.ipRefused",
  "common:takeError.faceRefused",
]);

/** Why a take failed, or several for the same reason. A provider may have charged for it all the same. */
export function takeErrorText(take: Take, count = 1): string | undefined {
  const reason = take.status === "failed" ? reasonOf(take) : undefined;
  if (!reason) return undefined;
  const charged = takeMoney(take).code === "cost";
  return translate(charged && UNCHARGED.has(reason) ? "common:takeError.providerRefused" : reason, {
    provider: providerName(take.provider ?? take.modelLabel),
    count,
  });
}

/** The same, but nothing where only its provider's words tell it. */
export const ownErrorText = (take: Take): string | undefined =>
  ownReasonOf(take) && takeErrorText(take);

/** The same, but nothing where the provider's words tell more than Mivo's. */
export const knownErrorText = (take: Take): string | undefined =>
  reasonOf(take) === "common:takeError.providerRefused" ? undefined : takeErrorText(take);

/** What became of takes that were made, and found no room or no place in their folder, or came too late for it. */
const MADE_TEXTS = {
  not_saved: "common:generation.unsaved",
  not_kept: "common:generation.notKept",
  name_taken: "common:generation.nameTaken",
} as const;

function madeTakeText(take: Take, count = 1): string | undefined {
  const made = take.status === "uncertain" && own(MADE_TEXTS, take.errorCode ?? "");
  if (!made) return undefined;
  const provider = providerName(take.provider ?? take.modelLabel);
  // A provider that knows its job has it for the next start, too.
  const comesAnyway = made === MADE_TEXTS.not_saved && (take.remote ?? take.intent);
  const text = comesAnyway ? "common:generation.unsavedThere" : made;
  return translate(text, { provider, count, id: take.id });
}

/** Main's own words on what came in place of a take, also behind others, in records that don't name it by itself. */
const KEPT_INSTEAD = / It is kept as (.+?)\. Check your account before trying again\./s;

/** What became of an uncertain take, where more is known than that it did not come. */
export function uncertainTakeText(take: Take): string | undefined {
  const unsaved = madeTakeText(take);
  // The right file came later, and only needs room.
  if (take.cameInstead && unsaved) return unsaved;
  const path = take.cameInstead ?? KEPT_INSTEAD.exec(take.error ?? "")?.[1];
  if (take.status !== "uncertain" || !path) return unsaved;
  const provider = providerName(take.provider ?? take.modelLabel);
  const told = translate("common:generation.misfit", { provider, path });
  // Its provider may still have it.
  return take.remote ? `${told} ${translate("common:generation.misfitClip")}` : told;
}

/** As much as a toast has room for. */
const ANSWER_MAX = 200;

/** What its provider says of an uncertain take, in its own words, where they are the last that is known of it. */
export function providerAnswer(take: Take): string | undefined {
  const words = oneLine(take.said ?? "");
  if (take.status !== "uncertain" || words === "" || uncertainTakeText(take)) return undefined;
  return translate("common:generation.answered", {
    provider: providerName(take.provider ?? take.modelLabel),
    why: words.length > ANSWER_MAX ? `${startOf(words, ANSWER_MAX)}…` : words,
  });
}

/** What a take cost, may have cost or holds. */
export function takeMoneyText(take: Take): string {
  const money = takeMoney(take);
  const amount = "usd" in money ? formatUsd(money.usd) : "";
  switch (money.code) {
    case "not_billed":
      return translate(`common:money.notBilled${money.by ? "ByYou" : ""}`);
    case "cost":
      if (money.overtaken) return translate("common:money.overtaken", { amount });
      return money.estimated ? translate("common:money.estimated", { amount }) : amount;
    case "held":
      return translate("common:money.held", { amount });
    case "billed":
      return translate("common:money.billedByYou", { amount });
    case "may_be_billed":
      return translate("common:money.mayBeBilled", { amount });
  }
}

/** Where a take's shot stands in its episode, from 1. */
export function shotNumberOf(
  productions: readonly Production[],
  { links }: Pick<Take, "links">,
): number | undefined {
  const production = productions.find(({ id }) => id === links?.productionId);
  const shots = production?.sequences.flatMap((sequence) => sequence.shots) ?? [];
  const index = shots.findIndex(({ id }) => id === links?.shotId);
  return index < 0 ? undefined : index + 1;
}

export interface TakeNews {
  text: string;
  /** The provider's own words, which the creator may have hidden. */
  answer?: string | undefined;
  tone: "ok" | "caution" | "error";
}

/** What a toast says of a take that ended, or of several without a shot. */
export function generationToast(
  take: Take,
  model = take.modelLabel,
  shot?: number,
  count = 1,
): TakeNews | undefined {
  const place = shot === undefined ? "" : "Shot";
  const made = { model, n: shot ?? "" };
  switch (take.status) {
    case "succeeded": {
      const kind = translate(`common:kind.${take.kind}`);
      const landed = translate(`common:generation.landed${place}`, { ...made, kind });
      const past = pastItsPrice(take);
      if (!past) return { text: landed, tone: "ok" };
      const billed = formatPriceUsd(past.billedUsd);
      const price = formatUsd(past.priceUsd);
      const text = translate("common:generation.pastPrice", { landed, billed, price });
      return { text, tone: "caution" };
    }
    case "failed": {
      const error = takeErrorText(take, count);
      const text = error
        ? translate(`common:generation.failed${place}`, { ...made, error })
        : translate(`common:generation.failedUnknown${place}`, made);
      return { text, tone: "error" };
    }
    case "uncertain": {
      const error = madeTakeText(take, count);
      const text = error
        ? translate(`common:generation.failed${place}`, { ...made, error })
        : translate(`common:generation.uncertain${place}`, made);
      return { text, answer: providerAnswer(take), tone: "caution" };
    }
    default:
      return undefined;
  }
}

const landedMany = (take: Take) =>
  pastItsPrice(take) ? "common:generation.pastPriceMany" : "common:generation.landedMany";

/** Takes with the same topic have the same news, but for their shot and, where they landed, their model. */
export const newsTopic = (take: Take, model?: string): string | undefined =>
  take.status === "succeeded" ? landedMany(take) : generationToast(take, model)?.text;

/** The news of a take, and of others with the same topic before it. */
export function newsOfMany(take: Take, count: number, model?: string): TakeNews | undefined {
  const news = generationToast(take, model, undefined, count);
  if (!news) return undefined;
  const text =
    take.status === "succeeded"
      ? translate(landedMany(take), { count })
      : translate("common:generation.sameOfMany", { count, news: news.text });
  return { ...news, text };
}

/** A provider billed a writer run above what Mivo had reserved for it. */
export function agentOverrunMessage({ costUsd, reservedUsd, provider }: BeyondReservation): string {
  const cost = formatPriceUsd(costUsd);
  if (reservedUsd <= 0) return translate("common:agent.beyondFree", { provider, cost });
  const times = costUsd / reservedUsd;
  return times < 1.1
    ? translate("common:agent.beyondBy", { provider, cost, more: formatUsd(costUsd - reservedUsd) })
    : translate("common:agent.beyondReservation", {
        provider,
        cost,
        times: formatNumber(times, 1),
      });
}

/** For a press that would have the writer do the same again. */
export const lostRunText = ({ provider, usd }: LostRun): string =>
  translate("common:agent.lost", { provider: providerName(provider), usd: formatPriceUsd(usd) });

/** What a sum holds for runs that did not come back whole, if it holds any. */
export function lostInSumText(runs: readonly LostRun[] = []): string | undefined {
  const usd = runs.reduce((sum, run) => sum + run.usd, 0);
  return usd > 0 ? translate("common:agent.lostInSum", { usd: formatPriceUsd(usd) }) : undefined;
}
