/*
 * Offers to bring a crew up to a newer release of the one it is based on, and draws nothing when
 * there is no such update. The groups that would change are named in the offer, and each entry in
 * `asks` gets a choice of its own, gathered in `take`. Updating sends these choices to main;
 * declining sends just the crew, its revision and the release. Both go through the `run` that the
 * row hands in, and so share its busy state.
 */
import { useState } from "react";
import type { OwnCrewResult } from "../../../shared/crews/ownAsks.ts";
import type { OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import { ownOffer, updateOwn } from "../../../shared/crews/ownUpdates.ts";
import type { CrewGroup } from "../../../shared/intents.ts";
import { useStore } from "../../app/store.tsx";
import { useLanguage, useWords } from "../../app/words.ts";
import { crewDisplayName, useCrewReleases } from "../../ui/crews.ts";
import { Press } from "../../ui/Press.tsx";
import { CrewAsk } from "../CrewAsk.tsx";

/** What a newer release of Mivo's would change in a crew that is based on it. The creator's own changes stay. */
export function NewerRelease({
  file,
  run,
  busy,
  onSaid,
}: {
  file: OwnCrewFile;
  run(call: () => Promise<OwnCrewResult>): Promise<object | null>;
  busy: boolean;
  onSaid(words: string): void;
}) {
  const { catalog } = useStore();
  const t = useWords();
  const language = useLanguage();
  const releases = useCrewReleases();
  const [take, setTake] = useState<readonly CrewGroup[]>([]);
  const offer = ownOffer(file, releases);
  const version = offer?.release.version ?? 0;
  // Worked out with an empty `take`, so the offer and its questions stay the same whatever is
  // picked below. The choices themselves go to main with the press. The fallback version 0 is
  // never used here, as without an offer nothing is worked out.
  const update = offer && updateOwn({ file, version, take: [], releases });
  // The hooks all stand above this return, since React needs them called in the same order at each
  // render.
  if (!update) return null;

  const { crew, format, rev } = file;
  const name = crewDisplayName(t, update.release, format);
  // A group that comes up more than once is named once, at its first place, with moves before
  // asks.
  const groups = new Set([...update.moves, ...update.asks].map(({ group }) => group));
  const worded = [...groups].map((group) => t(`show:yourCrews.group.${group}`));
  const answer = { id: crew.id, rev, version };

  async function bringUpToDate(): Promise<void> {
    const done = await run(() => mivo.updateOwnCrew({ ...answer, take: [...take] }));
    if (done) onSaid(t("show:yourCrews.updated", { name: crew.name ?? "" }));
  }

  return (
    <section className="yourCrewRow-offer">
      <p>
        {worded.length > 0
          ? t("show:yourCrews.offer", {
              name,
              version,
              groups: new Intl.ListFormat(language).format(worded),
            })
          : t("show:yourCrews.offerSame", { name, version })}
      </p>
      {update.asks.map((ask) => (
        <CrewAsk
          key={ask.group}
          ask={ask}
          name={name}
          version={version}
          catalog={catalog ?? undefined}
          theirs={take}
          disabled={busy}
          onChange={setTake}
        />
      ))}
      <footer>
        <Press small busy={busy} onClick={bringUpToDate}>
          {t("show:yourCrews.update")}
        </Press>
        <Press
          look="quiet"
          small
          disabled={busy}
          onClick={() => run(() => mivo.declineOwnCrew(answer))}
        >
          {t("show:yourCrews.notNow")}
        </Press>
      </footer>
    </section>
  );
}
