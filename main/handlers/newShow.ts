import { rmSync } from "node:fs";
import { basename } from "node:path";
import { crewHash } from "../../shared/crews/hashes.ts";
import { isOwnCrew, ownShowCopy } from "../../shared/crews/ownFile.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { Crew } from "../../shared/records.ts";
import { type CreateShowInput, startShow } from "../../shared/show/startShow.ts";
import { ownCrewWords } from "../crews/refusalWords.ts";
import { firstPhrase, folderName, freeFolder } from "../store/placement.ts";
import { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";

/** Makes a new show's folder and opens it. */

/** The creator's own crew that a new show names, as the show takes it; null when it is gone. */
export function ownCrewOf(
  { crews }: Pick<ShowHandlerDeps, "crews">,
  { crew, format }: Pick<CreateShowInput, "crew" | "format">,
): Crew | null | undefined {
  if (!isOwnCrew(crew)) return undefined;
  const file = crews.get(crew, format);
  return file ? ownShowCopy(file) : null;
}

/** Fails, in the creator's words, when the crew is not the one that they saw. */
function crewAsSeen(deps: Pick<ShowHandlerDeps, "crews">, form: CreateShowInput): Crew | undefined {
  const own = ownCrewOf(deps, form);
  if (own === undefined) return undefined;
  const code = own === null ? "own_crew_gone" : "crew_moved";
  if (own === null || crewHash(own, form.format) !== form.ownHash) {
    throw new Error(ownCrewWords({ code }, tm));
  }
  return own;
}

export function createNewShow(
  deps: Pick<ShowHandlerDeps, "home" | "open" | "crews">,
): (form: CreateShowInput) => ProjectView {
  return (form) => {
    const own = crewAsSeen(deps, form);
    const name = folderName(firstPhrase(form.script ?? form.idea)) || tm("show.untitledFolder");
    const root = freeFolder(deps.home, name);
    try {
      const store = ProjectStore.create(root, {
        name: basename(root),
        tagline: "",
        audience: "",
        promise: "",
        voice: "",
        destinations: [],
      });
      store.saveFile({ show: startShow(form, tm("show.untitled"), own) });
    } catch (error) {
      // Half a folder would keep the name, and open as no show.
      rmSync(root, { recursive: true, force: true });
      throw error;
    }
    return deps.open(root);
  };
}
