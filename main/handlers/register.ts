/*
 * Builds the show's handlers and ties them to their channels. The helpers are made first, in the
 * order in which they need each other: `measure` goes into `readInput`, which goes into the
 * renders, the watch and the export. Helpers that several handlers use are made once and handed to
 * each of them, and some of them keep state between presses, so making a second one could split
 * what they know.
 */
import { CHANNELS } from "../../shared/bridge.ts";
import { createMeasure } from "../cut/measure.ts";
import type { Handle } from "../desk/gate/gate.ts";
import { createChecks } from "./checks.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { createExportEpisode } from "./exportEpisode.ts";
import { createImportMusic } from "./music.ts";
import { createNewShow } from "./newShow.ts";
import { createOwnCrews } from "./ownCrews.ts";
import { createOwnPicture } from "./ownPicture.ts";
import { createPrepareOriginality } from "./prepareOriginality.ts";
import { createPrepareWatch } from "./prepareWatch.ts";
import { createPresses } from "./presses.ts";
import { createQuoteWrite } from "./prices.ts";
import { createRenders } from "./render.ts";
import { createReadInput } from "./renderInput.ts";
import { createSharedCrews } from "./sharedCrews.ts";
import { createWriting } from "./writing.ts";

/** Answers the presses of a show. Those that spend money go through `handlePaid`. */
export function registerShowHandlers(
  handle: Handle,
  handlePaid: Handle,
  deps: ShowHandlerDeps,
): void {
  const measure = createMeasure(deps.cut);
  // Writing and checks have to share this one. It remembers the presses under way, joins a
  // repeated one to the first so that it is paid once, and could not tell of a writing that was
  // begun through another instance.
  const presses = createPresses(deps);
  const readInput = createReadInput(deps, measure);
  const renders = createRenders(deps, readInput);
  const { write, rereadDraft } = createWriting(deps, presses);
  // The preparations are handed in ready-made, so the checks need not know how an episode's input
  // is read.
  const checks = createChecks(deps, presses, {
    prepareWatch: createPrepareWatch(deps, readInput),
    prepareOriginality: createPrepareOriginality(deps),
  });
  const ownCrews = createOwnCrews(deps);
  const sharedCrews = createSharedCrews(deps);

  handle(CHANNELS.createShow, createNewShow(deps));
  handle(CHANNELS.quoteWrite, createQuoteWrite(deps));
  // The runs that cost money go through `handlePaid`, while the quotes for them stay with
  // `handle`.
  handlePaid(CHANNELS.write, write);
  handle(CHANNELS.quoteWatch, checks.quoteWatch);
  handlePaid(CHANNELS.watchEpisode, checks.watchEpisode);
  handle(CHANNELS.quoteOriginality, checks.quoteOriginality);
  handlePaid(CHANNELS.checkOriginality, checks.checkOriginality);
  handle(CHANNELS.renderCut, renders.renderCut);
  handle(CHANNELS.renderCurrent, renders.renderCurrent);
  // Gets the same `renders` as the two channels above, not one of its own.
  handle(CHANNELS.exportEpisode, createExportEpisode(deps, readInput, renders));
  handle(CHANNELS.rereadDraft, rereadDraft);
  handle(CHANNELS.importMusic, createImportMusic(deps, measure));
  handle(CHANNELS.ownPicture, createOwnPicture(deps));
  // The store is asked for at each call, so the paths are measured in the folder that is open
  // then, not in the one at registration.
  handle(CHANNELS.measure, (paths) => measure(deps.store().root, paths));
  handle(CHANNELS.ownCrews, ownCrews.list);
  handle(CHANNELS.adjustCrew, ownCrews.adjust);
  handle(CHANNELS.saveCrew, ownCrews.save);
  handle(CHANNELS.renameOwnCrew, ownCrews.rename);
  handle(CHANNELS.removeOwnCrew, ownCrews.remove);
  handle(CHANNELS.editOwnCrew, ownCrews.edit);
  handle(CHANNELS.updateOwnCrew, ownCrews.update);
  handle(CHANNELS.declineOwnCrew, ownCrews.decline);
  handle(CHANNELS.createOwnCrew, ownCrews.create);
  handle(CHANNELS.exportOwnCrew, sharedCrews.exportOne);
  handle(CHANNELS.importOwnCrews, sharedCrews.importAll);
}
