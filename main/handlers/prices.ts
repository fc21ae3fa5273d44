import { DEFAULT_TEXT_MODEL } from "../../shared/catalog/entries.ts";
import { defaultTextModel, writingBasis, writingShow } from "../../shared/crews/copies.ts";
import { CREW_SCHEMA } from "../../shared/crews/crews.ts";
import { crewOf } from "../../shared/crews/reading.ts";
import { type CreateShowInput, startShow } from "../../shared/show/startShow.ts";
import type { AgentTask } from "../../shared/task.ts";
import { type WriteAsk, type WritingQuote, writingTask } from "../../shared/writer/asks.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { ownCrewOf } from "./newShow.ts";

/** What the buttons say that a writing costs. */

type PriceDeps = Pick<
  ShowHandlerDeps,
  "store" | "quote" | "quoteWriting" | "modelLabel" | "isGone" | "crews"
>;
type Quote = Omit<WritingQuote, "modelLabel">;

/** Where another writer is chosen: in the crew of the new show, of the open one or of its episode; or not yet. */
type WayOut = "writerGoneNew" | "writerGone" | "writerGoneEpisode" | "writerGoneLater";

/** Whatever is asked, there is an answer. */
export function createQuoteWrite(
  deps: PriceDeps,
): (ask: WriteAsk, form?: CreateShowInput) => Promise<WritingQuote> {
  /** Where the writer is not offered, reading the price again gives none: another one has to be chosen. */
  const explained = (quote: Quote, wayOut: () => WayOut): Quote =>
    quote.usd === null && deps.isGone(quote.model)
      ? { ...quote, why: tm(`show.${wayOut()}`, { model: deps.modelLabel(quote.model) }) }
      : quote;

  /** Of a show that has no folder yet. */
  async function newShowQuote(task: AgentTask, show: CreateShowInput): Promise<Quote> {
    const own = ownCrewOf(deps, show);
    if (own === null) return { usd: null, model: DEFAULT_TEXT_MODEL };
    const model = own?.models.text ?? defaultTextModel(show.format, show.crew);
    const usd = await deps.quote({ task, modelKey: model }, { show, own });
    const basis = writingBasis(startShow(show, "", own), [], task);
    return explained({ usd, model, basis }, () => "writerGoneNew");
  }

  function wayOutOf(task: AgentTask): WayOut {
    const { file, productions } = deps.store().state();
    const { show } = file;
    if (!show) return "writerGone";
    // From before crews: there is none to choose another one in.
    if (crewOf(show).schema < CREW_SCHEMA) return "writerGoneLater";
    const isEpisodes = writingShow(show, productions, task).crew !== show.crew;
    return isEpisodes ? "writerGoneEpisode" : "writerGone";
  }

  const openShowQuote = async (task: AgentTask): Promise<Quote> =>
    explained(await deps.quoteWriting(task), () => wayOutOf(task));

  async function quoteOf(task: AgentTask, form: CreateShowInput | undefined): Promise<Quote> {
    try {
      return await (form ? newShowQuote(task, form) : openShowQuote(task));
    } catch {
      // What it is for may be gone, and the window's form comes unchecked.
      return { usd: null, model: DEFAULT_TEXT_MODEL };
    }
  }

  return async (ask, form) => {
    const quote = await quoteOf(writingTask(ask), form);
    return { ...quote, modelLabel: deps.modelLabel(quote.model) };
  };
}
