/*
 * Shows what a newer crew release would do to the show and sends the creator's answer. The groups
 * given up, the writing box and a snapshot of what was looked at are state here; `updateWith`
 * turns them into the one result that is listed, priced and sent. Once the snapshot no longer
 * matches the show, or a change is refused as stale, the update can't be taken until `reviewAgain`
 * starts over. Setting the offer aside remains possible meanwhile.
 */
import { useId, useMemo, useState } from "react";
import type { CrewReleases } from "../../shared/crews/crews.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { CrewGroup, WindowIntent } from "../../shared/intents.ts";
import type { Crew, Show } from "../../shared/records.ts";
import { same } from "../../shared/values.ts";
import { useAttempt } from "../app/attempt.ts";
import { inLine } from "../app/changeLine.ts";
import { currentFolderSnapshot, isStaleRefusal } from "../app/folder.ts";
import { useStore } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { crewPrice } from "../takes/crewPrices.ts";
import { CheckBox } from "../ui/CheckBox.tsx";
import { crewDisplayName, draftStreaming } from "../ui/crews.ts";
import { formatUsd } from "../ui/money.ts";
import { Press } from "../ui/Press.tsx";
import { lengthWords } from "../ui/wording/shows.ts";
import { CrewAsk } from "./CrewAsk.tsx";
import { CrewMoves, CrewReach } from "./CrewUpdateWords.tsx";
import { offerBasis, type ShowOffer, updateWith } from "./rules/crewUpdate.ts";
import { releaseNotesText } from "./rules/crewWords.ts";
import "./CrewUpdatePanel.css";

/** How the creator answered an offer, and the way back. */
export interface OfferAnswered {
  text: string;
  answer: "update" | "notNow";
  /**
   * Null when the answer can't be taken back.
   */
  inverse: WindowIntent | null;
}

interface CrewUpdatePanelProps {
  project: ProjectView;
  show: Show;
  offer: ShowOffer;
  releases: CrewReleases;
  onAnswered(answered: OfferAnswered): void;
}

/** What a newer release of the show's crew would change, and the creator's answer to it. */
export function CrewUpdatePanel({
  project,
  show,
  offer,
  releases,
  onAnswered,
}: CrewUpdatePanelProps) {
  const { release, origin } = offer;
  const { version } = release;
  const t = useWords();
  const id = useId();
  const { catalog: known } = useStore();
  const catalog = known ?? undefined;
  const { attempt, busy } = useAttempt();
  // Worked out anew on each render from the current props, to be held against the snapshot in
  // `seen`.
  const basis = offerBasis(show, project);
  // Keeps the basis of the first render; later ones don't replace it. If `written` was false then
  // and an episode gets written while the panel is open, `basis` has true, `seen` still has false,
  // and `isSeen` turns false.
  const [seen, setSeen] = useState(basis);
  const [isRefused, setRefused] = useState(false);
  // Empty at first, so each contested group starts with the creator's own value.
  const [theirs, setTheirs] = useState<readonly CrewGroup[]>([]);
  const [writing, setWriting] = useState(false);
  const { written } = seen;
  const isSeen = same(seen, basis);
  const isWriting = draftStreaming(project);
  // Uses `written` from the snapshot, not from the current basis, so that the changes on view
  // don't shift under the creator before they ask to look again.
  const update = useMemo(
    () => updateWith(show, offer, { written, writing, theirs }, releases),
    [show, offer, written, writing, theirs, releases],
  );
  // Compares the show's copy with the result of the answers given so far, at the same length,
  // resolution and models. Either price is undefined while there is no catalog or when `crewPrice`
  // finds none, and without the second one the update can't be taken.
  const usd = useMemo(() => {
    const { format, targetSec, resolution, models } = show;
    const priceOf = (crew: Crew): number | undefined =>
      catalog &&
      crewPrice({ catalog, format, crew, targetSec, resolution, models })?.withRetakesUsd;
    return { now: priceOf(offer.copy), after: priceOf(update.result) };
  }, [catalog, show, offer, update]);

  const name = crewDisplayName(t, release, show.format);
  const named = { name, version };
  const isFilm = show.format === "film";
  const notes = releaseNotesText(t, release, releases);

  // Takes the current basis as seen and clears the answers as well, since they were given to
  // questions that may have changed.
  function reviewAgain(): void {
    setSeen(basis);
    setRefused(false);
    setTheirs([]);
    setWriting(false);
  }

  // Sends either answer through the line of changes. A stale refusal becomes the notice in the
  // panel; other errors go on to `attempt`.
  const send = (answer: OfferAnswered["answer"], intent: WindowIntent, text: string) =>
    attempt(async () => {
      try {
        const done = await inLine(async (apply) => {
          // Read when this change's turn comes, not from the props, which date from the render in
          // which the button was pressed.
          const view = currentFolderSnapshot();
          // What waited before it may have changed what the creator looked at.
          const isAsSeen = view?.file.show && same(offerBasis(view.file.show, view), seen);
          // Taking an update needs the show to be as it was seen; without a show in the folder it
          // doesn't count as seen. "notNow" goes through regardless, because it rests on none of
          // the details shown. Null applies nothing.
          return isAsSeen || answer === "notNow" ? apply(intent) : null;
        });
        if (!done) return;
        onAnswered({ text, answer, inverse: done.inverse });
      } catch (error) {
        if (!isStaleRefusal(error)) throw error;
        setRefused(true);
      }
    });

  // Sends the very answers the list and the price were worked out from, with `keep` from the same
  // result, so that what is applied matches what was on view.
  const take = () =>
    send(
      "update",
      { type: "updateShowCrew", version, written, writing, keep: update.keep },
      t("show:page.crewUpdate.done", named),
    );
  const setAside = () =>
    send("notNow", { type: "declineCrewUpdate", version }, t("show:page.crewUpdate.declined"));

  // A missing price gets words of its own, so that it can't be read as an amount of zero.
  const about = (amount: number | undefined): string =>
    amount === undefined ? t("show:page.crewUpdate.unavailable") : formatUsd(amount, 0);
  const amounts = { now: about(usd.now), after: about(usd.after) };
  const price = isFilm
    ? t("show:page.crewUpdate.priceFilm", amounts)
    : t("show:page.crewUpdate.price", { length: lengthWords(show.targetSec), ...amounts });
  // Used for the button only if something was already written when the creator looked; otherwise
  // the plain confirmation stands.
  const later = isFilm ? "show:page.crewUpdate.confirmFilm" : "show:page.crewUpdate.confirmNext";

  return (
    <section className="crewUpdatePanel" aria-labelledby={id}>
      <h2 id={id}>{t("show:page.crewUpdate.title", named)}</h2>
      {offer.earlier && <p>{t("show:page.crewUpdate.earlier", { name })}</p>}
      {notes && <p>{notes}</p>}
      <h3>{t("show:page.crewUpdate.changes")}</h3>
      <CrewMoves update={update} name={name} catalog={catalog} />
      {update.asks.map((ask) => (
        <CrewAsk
          key={ask.group}
          ask={ask}
          catalog={catalog}
          theirs={theirs}
          {...named}
          onChange={setTheirs}
        />
      ))}
      {!update.whole && update.writingOffered && (
        <CheckBox
          checked={writing}
          onChange={setWriting}
          hint={t("show:page.crewUpdate.writingHint", {
            name,
            version: (origin.writing ?? origin.release).version,
          })}
        >
          {t("show:page.crewUpdate.writingBox")}
        </CheckBox>
      )}
      {update.writingReplaced && <p>{t("show:page.crewUpdate.writingReplaced", named)}</p>}
      <CrewReach show={show} catalog={catalog} written={written} />
      <p>{catalog ? price : t("show:page.crewUpdate.reading")}</p>
      {isWriting && <p>{t("show:page.crewUpdate.wait")}</p>}
      {(isRefused || !isSeen) && (
        <p className="crewUpdatePanel-moved" role="status">
          {t(isSeen ? "show:page.crewUpdate.changed" : "show:page.crewUpdate.moved")}{" "}
          <Press look="text" onClick={reviewAgain}>
            {t("show:page.crewUpdate.again")}
          </Press>
        </p>
      )}
      <footer>
        <Press
          look="go"
          busy={busy}
          disabled={isWriting || isRefused || !isSeen || usd.after === undefined}
          onClick={take}
        >
          {t(written ? later : "show:page.crewUpdate.confirm")}
        </Press>
        <Press look="quiet" disabled={busy} onClick={setAside}>
          {t("show:page.crewUpdate.notNow")}
        </Press>
      </footer>
    </section>
  );
}
