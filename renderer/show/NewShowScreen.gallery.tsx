/*
 * Sets up the whole app on its screen for a new show, in five states for the gallery and the
 * tests. `newShow` asks for the screen, fills the shared form and wraps the app in a `Desk` with a
 * boot snapshot and answers. The tests rely on values from here, such as the price, the crew names
 * and the title "Untitled".
 */
import type { BootSnapshot } from "../../shared/bridge.ts";
import { providerSpec } from "../../shared/catalog/providers.ts";
import { newShowCrew } from "../../shared/crews/copies.ts";
import type { OwnCrewEntry } from "../../shared/crews/ownFile.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { FormatId } from "../../shared/records.ts";
import { type CreateShowInput, startShow } from "../../shared/show/startShow.ts";
import { App } from "../app/App.tsx";
import type { Answers } from "../app/bridge.fixture.ts";
import { folderView } from "../app/folder.fixture.ts";
import { requestNewShow } from "../app/newShow.ts";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { catalog } from "./adjust/models.fixture.ts";
import { emptyForm, type NewShowForm, withFormat } from "./rules/newShow.ts";
import { newShowForm } from "./state/newShowForm.ts";

/**
 * `n` ends the id, so 1 gives "crew_000000000001" and two crews need different numbers. The rest
 * is a new show's crew for the format, with a few members replaced.
 */
const ownCrew = (n: number, format: FormatId, name: string): OwnCrewEntry => {
  const id = `crew_00000000000${n}`;
  const crew = { ...newShowCrew(format), id, name, sound: false, rules: ["Nobody shouts."] };
  return {
    id,
    readable: true,
    file: { kind: "mivo-crew", format, crew, savedAt: "2026-03-14T09:30:00.000Z", rev: 1 },
  };
};

const crews = [ownCrew(1, "vertical", "Harbour nights"), ownCrew(2, "film", "Slow water")];
/**
 * The price of one piece of writing. A new show asks for two, the show and its first episode, and
 * both hand `usd` and `basis` back with the request.
 */
const quote = { usd: 0.07, model: "claude-opus-5.5", modelLabel: "Claude Opus 5.5", basis: "1" };

const openRouter = { ...providerSpec("openrouter"), connected: true };

const made = (form: CreateShowInput): ProjectView => {
  const empty = folderView();
  return { ...empty, file: { ...empty.file, show: startShow(form, "Untitled") } };
};

/**
 * What a drawing changes of the usual set-up. Members are replaced whole: a `providers` list in
 * `boot` takes the place of the usual one and isn't merged with it.
 */
interface Opening {
  form?: Partial<NewShowForm>;
  boot?: Partial<BootSnapshot>;
  answers?: Partial<Answers>;
}

function newShow({ form, boot, answers }: Opening) {
  requestNewShow();
  // The form is a store outside the components, so it is set whole, over an empty one, before the
  // app is drawn. Otherwise words from an earlier drawing could show through.
  newShowForm.set({ ...emptyForm("en"), ...form });
  return (
    <Desk
      boot={{ catalog, providers: [openRouter], ...boot }}
      answers={{
        ownCrews: () => crews,
        quoteWrite: () => quote,
        createShow: made,
        ...answers,
      }}
    >
      <App />
    </Desk>
  );
}

const idea = "A ferry clerk notices a passenger who gets on every night and never gets off";
/**
 * Ends in an empty line, so that the repeated copies stand apart as scenes.
 */
const scene = `INT. FERRY TERMINAL - NIGHT

INES counts the last tickets. The clock says eleven.

INES
Twelve on. Eleven off. Again.

She looks at the boat. One window is lit.

`;

/**
 * The drawings are functions because each writes to the same shared form. Built at once, they
 * would all show the form of the last.
 */
export default drawings(import.meta.url, {
  full: () => newShow({ form: { text: idea, style: "painted" } }),
  first: () => newShow({ boot: { providers: [{ ...openRouter, connected: false }] } }),
  script: () => newShow({ form: { text: scene.repeat(8), pasted: true } }),
  // A price of null stands for one that could not be read, which the screen says at its foot.
  film: () =>
    newShow({
      form: { ...withFormat(emptyForm("en"), "film"), text: idea },
      answers: { quoteWrite: () => ({ ...quote, usd: null }) },
    }),
  unlisted: () => newShow({ boot: { catalog: null, providers: [] } }),
});
