/*
 * Offers the ways a shot can be filmed and writes the chosen one back as the shot's lips and still
 * marks. The current route is read from the shot and never stored here, so a choice shows once the
 * edited shot comes back. The only state is the option being pointed at, which decides whose hint
 * is shown. Where the folder can't be written, a single sentence takes the place of the choice.
 */
import { useId, useState } from "react";
import type { Shot } from "../../../shared/records.ts";
import { lineText, saidInSync } from "../../../shared/shots/freshness.ts";
import { useWords } from "../../app/words.ts";
import { speakerAmong } from "../../takes/requests/pieces.ts";
import { Choice } from "../../ui/Choice.tsx";
import { joinClasses } from "../../ui/classes.ts";
import type { FilmShotFacts } from "../rules/filmState.ts";
import type { StepProps } from "../stepProps.ts";
import "./RouteChoice.css";

type Route = "moving" | "lips" | "still";

/** The mark for sync stays on a shot whose line has left the screen. */
const routeOf = (shot: Shot): Route =>
  shot.still ? "still" : saidInSync(shot) ? "lips" : "moving";

/** Whether a shot is filmed moving, to its line, or held as its picture. */
export function RouteChoice({
  data,
  facts: { shot, n },
  edits,
}: StepProps & { facts: FilmShotFacts }) {
  const t = useWords();
  const id = useId();
  const [pointed, setPointed] = useState<Route>();
  const route = routeOf(shot);
  const isHeard = lineText(shot) !== "";
  // The narrator has no voice to lay over the clip.
  const isVoiced = isHeard && speakerAmong(shot, data.characters) !== undefined;
  // A line spoken off screen has no lips to match, so that route needs words and a speaker in
  // view.
  const isSaid = isHeard && !shot.line?.offScreen;
  if (!data.writable) {
    // A moving shot without words gets a sentence of its own; the other routes are named as they
    // are.
    const isSilent = route === "moving" && !isHeard;
    return (
      <p className="routeChoice-words">
        {t(isSilent ? "episode:film.silent" : `episode:film.${route}`)}
      </p>
    );
  }

  // A hint also decides whether its route is offered: leaving out the one for lips removes that
  // option below.
  const hints: Partial<Record<Route, string>> = {
    moving: t(isVoiced ? "episode:film.movingHint" : "episode:film.movingSilentHint"),
    ...(isSaid && { lips: t("episode:film.lipsHint") }),
    still: t("episode:film.stillHint"),
  };
  const routes = (["moving", "lips", "still"] as const).filter((one) => hints[one]);
  // Pointing previews another hint; once it ends, the current route's hint returns.
  const told = pointed ?? route;
  // Both marks are written together, so the old one can't linger. Going from still to lips sends
  // lips true and still undefined; going to moving sends undefined for both. Choosing the current
  // route sends no edit.
  const choose = (next: Route): void => {
    if (next === route) return;
    void edits.act({
      type: "editShowShot",
      productionId: data.production.id,
      shotId: shot.id,
      patch: { lips: next === "lips" || undefined, still: next === "still" || undefined },
    });
  };
  return (
    <>
      <Choice
        label={t("episode:film.routeLabel", { n })}
        className="routeChoice"
        options={routes.map((value) => ({
          value,
          words: t(`episode:film.${value}`),
          describedBy: `${id}${value}`,
        }))}
        value={route}
        onChange={choose}
        onPoint={setPointed}
      />
      {/* One upon the other, so that what lies below keeps its place. */}
      <div className="routeChoice-hints">
        {routes.map((one) => (
          <p
            key={one}
            id={`${id}${one}`}
            className={joinClasses(one !== told && "routeChoice-untold")}
          >
            {hints[one]}
          </p>
        ))}
      </div>
    </>
  );
}
