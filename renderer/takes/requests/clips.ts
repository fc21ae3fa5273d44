import { clipDurations } from "../../../shared/catalog/estimates.ts";
import { soundOf } from "../../../shared/catalog/sound.ts";
import type { MediaModel } from "../../../shared/catalog/types.ts";
import { crewOf } from "../../../shared/crews/reading.ts";
import type { Character, Production, Shot, Take, TakeReference } from "../../../shared/records.ts";
import {
  lineText,
  readCounts,
  readFingerprint,
  saidInSync,
} from "../../../shared/shots/freshness.ts";
import { saysOther } from "../../../shared/shots/reads.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { landedTake } from "../../../shared/takes/landed.ts";
import { type ClipFacts, clipPrompt, generalPrompt, type SaidLine } from "./clipWording.ts";
import { unbracketed } from "./lettering.ts";
import {
  catalogEntryOf,
  clipModelForShot,
  type FilmContext,
  type RequestContext,
  readDrivesClip,
  withEpisodeCrew,
} from "./models.ts";
import {
  castWords,
  inRow,
  languageName,
  placeFirstLooks,
  type StagedShot,
  shotOf,
  speakerAmong,
  stagedShot,
  styleText,
  takePath,
} from "./pieces.ts";
import { deliveryWords, voiceDescription } from "./sound.ts";

/** The clip of a shot, filmed from its picture. */

/** The cut takes its ends from clips that run a little longer than their shots. */
const HANDLE_SEC = 1;

/** The lengths that clips come in where the catalog doesn't know the model. */
const USUAL_DURATIONS = [4, 6, 8];

/** The shortest length on offer that is long enough, else the longest. */
export function clipLength(offered: readonly number[], neededSec: number): number {
  const lengths = offered.filter((sec) => Number.isFinite(sec) && sec > 0).sort((a, b) => a - b);
  return (
    lengths.find((sec) => sec >= neededSec) ?? lengths.at(-1) ?? Math.max(1, Math.ceil(neededSec))
  );
}

/**
 * The shot can only be filmed once its line has been read as it is written: its clip would be as long as the old one, and
 * a mouth that follows the read would say it in the old voice.
 */
export function needsRead(context: FilmContext, production: Production, shotId: string): boolean {
  const { characters, generations } = context;
  const shot = shotOf(production, shotId);
  const read = landedTake(generations, shot.read);
  const speaker = speakerAmong(shot, characters);
  // Without a speaker it has no voice, and nobody could read it again.
  const isChanged = speaker !== undefined && shot.readOf !== readFingerprint(shot, speaker);
  const drives = readDrivesClip(withEpisodeCrew(context, production), shot);
  const isOtherVoice = drives && read?.params.voiceId !== speaker?.voice?.voiceId;
  if (read && lineText(shot) && isChanged && (isOtherVoice || saysOther(read, shot))) return true;
  const isRead = readCounts(shot, generations) && takePath(generations, shot.read) !== undefined;
  return drives && !isRead;
}

/** How the speaker is filmed when the clip's model doesn't speak the line itself. */
function speakingWords(
  { shot, cast, hidden }: StagedShot,
  speaker: Character | undefined,
  driven: boolean,
): string {
  if (!driven) {
    return hidden
      ? `${hidden.name}'s mouth stays out of view; the line is laid over in the edit.`
      : "";
  }
  const listener = cast.find((one) => one !== speaker);
  const to = [listener?.name ?? "someone just off camera", ...deliveryWords(shot.line)].join(", ");
  return `${speaker?.name ?? "The speaker"} speaks the line of the recording to ${to}: small natural head movement, blinking, a breath before the words; the mouth follows the recording exactly. The camera holds still.`;
}

function saidLine(
  { show }: RequestContext,
  { shot: { line } }: StagedShot,
  speaker: Character | undefined,
): SaidLine {
  const voice = voiceDescription(speaker?.voice, show.language);
  const manner = [languageName(show.language), ...(voice ? [`in ${voice}`] : [])];
  return {
    speaker: speaker?.name,
    text: line?.text ?? "",
    manner: [...manner, ...deliveryWords(line)].join(", "),
  };
}

const reference = (path: string | undefined, role: TakeReference["role"]): TakeReference[] =>
  path ? [{ path, role }] : [];

/** The picture that the clip starts on, and the one that it ends on where its model takes one. */
function framesOf(
  generations: readonly Take[],
  { picture, lastPicture }: Shot,
  model: MediaModel | undefined,
): TakeReference[] {
  const first = reference(takePath(generations, picture), "first_frame");
  const ends = first.length > 0 && model?.frames?.includes("last_frame");
  return ends ? [...first, ...reference(takePath(generations, lastPicture), "last_frame")] : first;
}

function secondsOf(
  { show }: RequestContext,
  shot: Shot,
  model: MediaModel | undefined,
  readSec: number,
): number {
  const handleSec = crewOf(show).handle && !saidInSync(shot) ? HANDLE_SEC : 0;
  const offered = model ? (clipDurations(model) ?? []) : USUAL_DURATIONS;
  return clipLength(offered, Math.max(shot.durationSec + handleSec, readSec));
}

/** `readSec` is the measured length of the shot's read, once it is known. */
export function clipRequest(
  context: FilmContext,
  production: Production,
  shotId: string,
  readSec = 0,
): TakeRequest {
  const episode = withEpisodeCrew(context, production);
  const { show, characters, generations } = episode;
  const staged = stagedShot(episode, production, shotId);
  const { shot, scene, place, cast, lettering } = staged;
  const crew = crewOf(show);
  const modelKey = clipModelForShot(episode, shot);
  const model = catalogEntryOf(episode, "video", modelKey);

  const speaker = speakerAmong(shot, characters);
  const inSync = saidInSync(shot);
  const driven = readDrivesClip(episode, shot);
  const speaks = inSync && !driven;
  const sounding = model !== undefined && !driven && soundOf(model, crew.sound);
  const asksSound = sounding || speaks;

  const frames = framesOf(generations, shot, model);
  const seconds = secondsOf(episode, shot, model, readSec);
  const action = unbracketed(shot.description).trim();
  // The camera holds still for a mouth that follows a recording.
  const camera = driven ? "" : staged.camera;
  const heard = shot.sound?.trim() || scene?.ambience?.trim() || "";
  const said = inSync ? [speaks && shot.line?.text, ...deliveryWords(shot.line)] : [];
  const words = inRow(action, camera, place?.look, heard, ...said);
  const facts: ClipFacts = {
    style: styleText(episode),
    action,
    camera,
    cast: castWords(cast, words, characters),
    place: place?.look ? placeFirstLooks(place.look) : "",
    line: speaks ? saidLine(episode, staged, speaker) : undefined,
    speaking: speakingWords(staged, speaker, driven),
    driven,
    ends: frames.some(({ role }) => role === "last_frame"),
    sounding,
    heard,
    lettering: lettering.exact.length > 0 || lettering.isInDoubt,
    seconds,
  };
  const inItsForm = crew.wording === "model" ? clipPrompt(modelKey, facts) : undefined;

  return {
    kind: "video",
    modelKey,
    prompt: inItsForm ?? generalPrompt(facts),
    presets: {},
    params: {
      ratio: FORMATS[show.format].ratio,
      resolution: show.resolution,
      durationSec: seconds,
      audio: !driven && (model ? soundOf(model, asksSound) : asksSound),
    },
    references: [
      ...frames,
      ...reference(driven ? takePath(generations, shot.read) : undefined, "audio"),
    ],
    links: {
      productionId: production.id,
      shotId,
      ...(shot.line?.characterId && { characterId: shot.line.characterId }),
      ...(place && { placeId: place.id }),
      role: inSync ? "lips" : "clip",
    },
  };
}
