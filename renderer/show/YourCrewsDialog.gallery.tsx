/*
 * Draws the dialog of own crews over the whole app, with made-up crews in place of files. The desk
 * answers `ownCrews` with the given list, and the tests rely on its order, ids and revisions.
 */
import { useState } from "react";
import { newShowCrew } from "../../shared/crews/copies.ts";
import type { OwnCrewEntry } from "../../shared/crews/ownFile.ts";
import type { Crew, FormatId } from "../../shared/records.ts";
import { App } from "../app/App.tsx";
import { fakeBridge } from "../app/bridge.fixture.ts";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { catalog } from "./adjust/models.fixture.ts";
import { YourCrewsDialog } from "./YourCrewsDialog.tsx";

/**
 * Builds a readable entry. `id` must be a single character: "1" ends up as crew_000000000001.
 * `members` is spread last, so it wins over the new crew's defaults.
 */
const entry = (
  id: string,
  format: FormatId,
  name: string,
  savedAt: string,
  members: Partial<Crew> = {},
): OwnCrewEntry => ({
  id: `crew_00000000000${id}`,
  readable: true,
  file: {
    kind: "mivo-crew",
    format,
    crew: { ...newShowCrew(format), id: `crew_00000000000${id}`, name, ...members },
    savedAt,
    rev: 4,
  },
});

/**
 * Spread into the first crew below, so that only its model for wides differs from a new crew's.
 */
const { models } = newShowCrew("vertical");

/**
 * Two crews share a name, so their titles have to be told apart, and the last file can't be read.
 */
const listed: OwnCrewEntry[] = [
  entry("1", "vertical", "Harbour nights", "2026-12-14T10:00:00.000Z", {
    sound: false,
    models: { ...models, wides: "openrouter:bytedance/seedance-2.5" },
  }),
  entry("2", "film", "Slow cinema", "2026-12-02T10:00:00.000Z"),
  entry("3", "vertical", "Harbour nights", "2026-11-21T10:00:00.000Z", { rules: ["No rain."] }),
  { id: "crew_000000000004", readable: false, fingerprint: "0".repeat(32) },
];

/**
 * `tests` switches on the crew update in the boot info; without it the spread of `false` adds
 * nothing.
 */
const Listed = ({ crews, tests = false }: { crews: OwnCrewEntry[]; tests?: boolean }) => {
  const [isOpen, setOpen] = useState(true);
  const { info } = fakeBridge().mivo.boot;
  return (
    <Desk
      boot={{ catalog, ...(tests && { info: { ...info, testCrewUpdate: true } }) }}
      answers={{ ownCrews: () => crews }}
    >
      <App />
      {isOpen && <YourCrewsDialog onClose={() => setOpen(false)} />}
    </Desk>
  );
};

export default drawings(import.meta.url, {
  full: () => <Listed crews={listed} />,
  offers: () => <Listed crews={listed} tests />,
  none: () => <Listed crews={[]} />,
});
