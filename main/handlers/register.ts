import { CHANNELS } from "../../shared/bridge.ts";
import { createMeasure } from "../cut/measure.ts";
import type { Handle } from "../desk/gate/gate.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { createImportMusic } from "./music.ts";
import { createNewShow } from "./newShow.ts";
import { createOwnPicture } from "./ownPicture.ts";
import { createPresses } from "./presses.ts";
import { createQuoteWrite } from "./prices.ts";
import { createWriting } from "./writing.ts";

/** Answers the presses of a show. Those that spend money go through `handlePaid`. */
export function registerShowHandlers(
  handle: Handle,
  handlePaid: Handle,
  deps: ShowHandlerDeps,
): void {
  const measure = createMeasure(deps.cut);
  const presses = createPresses(deps);
  const { write, rereadDraft } = createWriting(deps, presses);

  handle(CHANNELS.createShow, createNewShow(deps));
  handle(CHANNELS.quoteWrite, createQuoteWrite(deps));
  handlePaid(CHANNELS.write, write);
  handle(CHANNELS.rereadDraft, rereadDraft);
  handle(CHANNELS.importMusic, createImportMusic(deps));
  handle(CHANNELS.ownPicture, createOwnPicture(deps));
  handle(CHANNELS.measure, (paths) => measure(deps.store().root, paths));
}
