/*
 * Draws the whole app with a show whose crew was adjusted, as scenes for the gallery and for the
 * tests beside it. Each scene goes through one function, which lays a project, a catalog and the
 * creator's own crews on a desk.
 */
import type { OwnCrewEntry } from "../../shared/crews/ownFile.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { Crew } from "../../shared/records.ts";
import { App } from "../app/App.tsx";
import { fakeBridge } from "../app/bridge.fixture.ts";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { catalog } from "./adjust/models.fixture.ts";
import { changed, studio, withCrew } from "./crewed.fixture.ts";

/**
 * Differs from `studio` in its sound as well as its name.
 */
const night: Crew = { ...studio, id: "crew_000000000001", name: "Harbour nights", sound: false };
const own: OwnCrewEntry = {
  id: night.id,
  readable: true,
  file: { kind: "mivo-crew", format: "vertical", crew: night, savedAt: "2026-12-12", rev: 1 },
};

/**
 * With `offers`, the boot info also carries the flag for a test update; otherwise spreading
 * `false` adds nothing.
 */
function drawn(project: ProjectView, { offers = false } = {}) {
  const { info } = fakeBridge().mivo.boot;
  const releases = offers && { testCrewUpdate: true as const };
  return (
    <Desk
      boot={{ project, catalog, info: { ...info, ...releases } }}
      answers={{ ownCrews: () => [own] }}
    >
      <App />
    </Desk>
  );
}

/**
 * In `damaged`, the cast lets `models` hold a string that its type forbids.
 */
export default drawings(import.meta.url, {
  changed: () => drawn(changed),
  offered: () => drawn(changed, { offers: true }),
  damaged: () => drawn(withCrew({ ...studio, models: "all" as never }), { offers: true }),
});
