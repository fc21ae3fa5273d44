import type { ProjectView } from "../../../shared/folder.ts";
import type { Take, TakeLinks } from "../../../shared/records.ts";
import { type DesignPicture, originalitySources } from "../../../shared/writer/originality.ts";
import { folderView } from "../../app/folder.fixture.ts";
import { cast, show } from "./design.fixture.ts";
import { episodes, shotTakes, takeOf } from "./episodes.fixture.ts";

/**
 * The open folder of "Last Boat Home", a vertical show in the middle of its third episode. The name of each media file
 * is that of the still which it shows, in `e2e/stills/`.
 */

/** When it stood so: one clip has been on its way for 1:24. */
export const NOW = "2026-12-14T21:41:24.000Z";

function designTake({ key, kind, path, characterId }: DesignPicture): Take {
  const [, id = "", still = ""] = /^media\/(\w+)\/([\w-]+)/.exec(path) ?? [];
  const links: TakeLinks =
    kind === "place"
      ? { placeId: key.slice("place:".length), role: kind }
      : { ...(characterId && { characterId }), role: kind };
  return takeOf("image", id, still, links, { createdAt: "2026-12-12T19:00:00.000Z" });
}

export const lastBoatHome: ProjectView = folderView({
  file: {
    schema: 1,
    id: "prj_lastboat",
    createdAt: "2026-12-12T17:00:00.000Z",
    channel: {
      name: show.title,
      tagline: show.logline,
      audience: "",
      promise: "",
      voice: "",
      destinations: [],
    },
    show,
  },
  characters: cast,
  productions: episodes,
  generations: [...shotTakes, ...originalitySources(show, cast).map(designTake)].sort((a, b) =>
    b.createdAt.localeCompare(a.createdAt),
  ),
  rev: 40,
});
