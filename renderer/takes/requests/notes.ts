import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { oneLine, startOf } from "../../../shared/words.ts";
import { unbracketed } from "./lettering.ts";
import { mostReferences, type RequestContext } from "./models.ts";
import { asReferences } from "./pictures.ts";
import { BODY_MATCH, inRow, LIGHT_MATCH, LOOK_MATCH, STYLE_MATCH, sentence } from "./pieces.ts";

/** What the creator adds to a request in their own words. */

export const NOTE_MAX = 400;

const noteOf = (text: string): string => startOf(oneLine(unbracketed(text)), NOTE_MAX);

const adding = (request: TakeRequest, lead: string, note: string): TakeRequest => ({
  ...request,
  prompt: inRow(request.prompt, lead, note),
});

/** The creator's direction for a first film. */
export function withDirection(request: TakeRequest, direction: string): TakeRequest {
  const note = noteOf(direction);
  return note && request.kind === "video"
    ? adding(request, "The creator's direction for this shot:", note)
    : request;
}

/** What a new picture takes from the references: said of an edit, it would undo the picture or its change. */
const MATCHES = [STYLE_MATCH, LIGHT_MATCH, LOOK_MATCH, BODY_MATCH];

const withoutMatches = (prompt: string): string =>
  MATCHES.reduce((told, match) => inRow(...told.split(match).map((part) => part.trim())), prompt);

/** The same picture with one thing changed: it stands first among the references. */
function edited(
  context: Pick<RequestContext, "catalog">,
  request: TakeRequest,
  note: string,
  picture: string,
): TakeRequest {
  const others = request.references.map(({ path }) => path).filter((path) => path !== picture);
  return {
    ...request,
    prompt: inRow(
      `Edit the first reference picture. Change only this: ${sentence(note)}`,
      "Keep everything else in it exactly as it is: the framing, the light, the faces, the clothes, the setting and any lettering.",
      "The other references show the look, the cast and the place.",
      `Apart from this change, the picture is: ${withoutMatches(request.prompt)}`,
    ),
    references: asReferences([picture, ...others], mostReferences(context, request.modelKey)),
  };
}

/** The next take with what the last one got wrong. A picture that is shown is changed, not drawn anew. */
export function withChangeNote(
  context: Pick<RequestContext, "catalog">,
  request: TakeRequest,
  change: string,
  picture?: string,
): TakeRequest {
  const note = noteOf(change);
  if (!note) return request;
  if (request.kind === "video") {
    const lead = "The creator's note on the last take of this shot, to get right in this one:";
    return adding(request, lead, note);
  }
  return request.kind === "image" && picture
    ? edited(context, request, note, picture)
    : adding(request, "", note);
}
