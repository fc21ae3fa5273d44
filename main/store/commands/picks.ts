import type { IntentOf, ShotSlot } from "../../../shared/intents.ts";
import type { Sequence, Shot, Take, TakeKind } from "../../../shared/records.ts";
import { pictureFingerprint, readFingerprint } from "../../../shared/shots/freshness.ts";
import { saysOther } from "../../../shared/shots/reads.ts";
import { isOwnPicture } from "../../../shared/takes/ownPictures.ts";
import { patched } from "../../../shared/values.ts";
import { heldForCheck } from "../../../shared/writer/originality.ts";
import { PROJECT_FILE } from "../paths.ts";
import { changed } from "./changed.ts";
import { type CommandState, type Commands, refuse } from "./command.ts";
import { drawnFrom } from "./drawnFrom.ts";
import {
  landed,
  picturePath,
  requireCharacter,
  requireProduction,
  requireShow,
} from "./lookUps.ts";
import { putCharacter, putProduction, putShow, replaceShot } from "./putRecords.ts";

/** The takes that the creator chooses for a shot, a character, a place and the show's look. */

export const PICKS: Commands<
  "pickForShot" | "pickForCharacter" | "pickForPlace" | "pickLook" | "leaveWatchDrift"
> = {
  pickForShot(state, intent, context) {
    const { productionId, shotId, takeId } = intent;
    const production = requireProduction(state, productionId);
    const picked = replaceShot(production, shotId, (shot, sequence) => {
      const take = takeId === null ? null : landed(state, takeId);
      return [pick(state, intent, take, shot, sequence)];
    });
    return changed(state, [putProduction(picked, context)]);
  },

  pickForCharacter(state, { characterId, slot, takeId }, { now }) {
    const character = requireCharacter(state, characterId);
    const path = picturePath(state, takeId) ?? "";
    const [portrait = "", body = "", ...others] = character.images;
    const images = slot === "portrait" ? [path, body, ...others] : [portrait, path, ...others];
    while (images.at(-1) === "") images.pop();
    return changed(state, [putCharacter({ ...character, images, updatedAt: now })]);
  },

  pickForPlace(state, { placeId, takeId }) {
    const show = requireShow(state);
    if (!show.places.some(({ id }) => id === placeId)) {
      refuse({ code: "unknown_record", file: PROJECT_FILE });
    }
    const picture = picturePath(state, takeId);
    const places = show.places.map((place) =>
      place.id === placeId ? patched(place, { picture }) : place,
    );
    return changed(state, [putShow(state, { ...show, places })]);
  },

  pickLook: (state, { takeId }) =>
    changed(state, [
      putShow(state, patched(requireShow(state), { look: picturePath(state, takeId) })),
    ]),

  /** The creator keeps the shot as it is, whatever the watch found. */
  leaveWatchDrift(state, { productionId, shotId }, context) {
    const production = requireProduction(state, productionId);
    const watch = production.watch && {
      ...production.watch,
      shots: production.watch.shots.map((finding) =>
        finding.shotId === shotId ? patched(finding, { left: true, redraw: undefined }) : finding,
      ),
    };
    return changed(state, [putProduction(patched(production, { watch }), context)]);
  },
};

const KIND: Readonly<Record<ShotSlot, TakeKind>> = {
  picture: "image",
  read: "voice",
  clip: "video",
  last: "image",
};

type ShotPick = Pick<IntentOf<"pickForShot">, "productionId" | "shotId" | "slot">;

/** A picture is made for one slot of one shot, and the one that a clip ends on is the creator's own. */
function fitsSlot(take: Take, { productionId, shotId, slot }: ShotPick): boolean {
  if (take.kind !== KIND[slot]) return false;
  if (slot === "read" || slot === "clip") return true;
  const { links } = take;
  const madeForIt =
    links?.role === slot && links.productionId === productionId && links.shotId === shotId;
  return madeForIt && (slot === "picture" || isOwnPicture(take));
}

/** The shot with the take in the slot, or with the slot cleared. */
export function pick(
  state: CommandState,
  where: ShotPick,
  take: Take | null,
  shot: Shot,
  sequence: Sequence,
): Shot {
  if (take === null) return cleared(shot, where.slot);
  if (!fitsSlot(take, where)) refuse({ code: "wrong_task" });
  const takes = shot.takes.includes(take.id) ? shot.takes : [...shot.takes, take.id];
  const { id } = take;
  switch (where.slot) {
    case "picture": {
      const pictureOf = isOwnPicture(take)
        ? undefined
        : printOfPicture(state, take, where, shot, sequence);
      return patched(shot, { picture: id, pictureOf, takes });
    }
    case "read": {
      const speaker = state.characters().find((one) => one.id === shot.line?.characterId);
      // Captions show the line as it is written: other words are never right beside them.
      const isRight = isEarlier(state, take, where) && !saysOther(take, shot);
      const readOf = (isRight ? undefined : take.madeOf) ?? readFingerprint(shot, speaker);
      return { ...shot, read: id, readOf, takes };
    }
    case "clip":
      return { ...shot, selectedTake: id, status: "selected", takes };
    case "last":
      return { ...shot, lastPicture: id, takes };
  }
}

function cleared(shot: Shot, slot: ShotSlot): Shot {
  switch (slot) {
    case "picture":
      return patched(shot, { picture: undefined, pictureOf: undefined });
    case "read":
      return patched(shot, { read: undefined, readOf: undefined });
    case "clip": {
      const status = shot.takes.length > 0 ? "review" : "planned";
      return patched(shot, { selectedTake: undefined, status });
    }
    case "last":
      return patched(shot, { lastPicture: undefined });
  }
}

/** An earlier take that the creator goes back to is right as it is, whatever it was made from. */
const isEarlier = (state: CommandState, take: Take, { productionId, shotId, slot }: ShotPick) =>
  state
    .generations()
    .some(
      (one) =>
        one.output !== undefined &&
        !isOwnPicture(one) &&
        (one.links?.role === slot || (slot === "read" && one.links?.role === "revoice")) &&
        one.links.productionId === productionId &&
        one.links.shotId === shotId &&
        one.createdAt > take.createdAt,
    );

/** What a provider's picture was made from. None goes on a shot while the show waits for its originality check. */
function printOfPicture(
  state: CommandState,
  take: Take,
  where: ShotPick,
  shot: Shot,
  sequence: Sequence,
): string {
  const today = { show: requireShow(state), characters: state.characters() };
  if (heldForCheck(today.show, today.characters)) refuse({ code: "check_first" });
  const printFrom = ({ show, characters }: typeof today): string =>
    pictureFingerprint(shot, show, characters, sequence);
  if (isEarlier(state, take, where)) return printFrom(today);
  return take.madeOf ?? printFrom(drawnFrom(take, today, state.generations()));
}
