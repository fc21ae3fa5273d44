/*
 * Shows the version that runs, how its update stands, and the presses to look for one or to
 * restart into it. The state comes from main in three ways: a first read, the notices of onUpdate,
 * and the answers to the calls made here. Each answer or notice replaces the state as a whole, and
 * nothing is drawn until there is one. A refused install is kept apart from the state and goes
 * with the next notice.
 */
import { useEffect, useState } from "react";
import type { UpdateRefusal, UpdateRing, UpdateState } from "../../shared/updates.ts";
import { useAttempt } from "../app/attempt.ts";
import { finishChanges } from "../app/changeLine.ts";
import { closeSheet } from "../app/sheets.ts";
import { useWords } from "../app/words.ts";
import { CheckBox } from "../ui/CheckBox.tsx";
import { joinWithDots, tidyDots } from "../ui/dots.ts";
import { Press } from "../ui/Press.tsx";
import { SettingsSection } from "../ui/SettingsSection.tsx";
import { Presses } from "./Presses.tsx";
import { updateStatusWords } from "./updateWords.ts";
import "./UpdatesSection.css";

/**
 * A ring that is added to UpdateRing without words here fails the type check; the refusals below
 * are held to the same rule.
 */
const UPDATE_RINGS = {
  latest: "connections:updates.ringLatest",
  beta: "connections:updates.ringBeta",
} as const satisfies Record<UpdateRing, string>;

const UPDATE_REFUSALS = {
  "jobs-running": "connections:updates.refusedJobs",
  development: "connections:updates.refusedDevelopment",
  "nothing-ready": "connections:updates.refusedNothing",
} as const satisfies Record<UpdateRefusal, string>;

export function UpdatesSection() {
  const { attempt } = useAttempt();
  const t = useWords();
  const [state, setState] = useState<UpdateState>();
  const [refusal, setRefusal] = useState<UpdateRefusal>();
  /** What the box shows until main has answered. */
  const [wanted, setWanted] = useState<boolean>();

  // Listening starts before the read, so a notice that comes while the read is under way isn't
  // missed.
  useEffect(() => {
    const end = mivo.onUpdate((told) => {
      setState(told);
      // A refusal was given for the state before this one, so it no longer holds.
      setRefusal(undefined);
    });
    attempt(async () => {
      const read = await mivo.updateState();
      // What was told meanwhile is newer.
      setState((told) => told ?? read);
    });
    // React calls this when the section goes, or before the effect runs again.
    return end;
  }, [attempt]);

  if (!state) return null;
  const { current, ring, mode, auto, downloaded, installing, outcome } = state;
  const checking = outcome === "checking";

  // The box shows wanted before auto, and a wanted false counts as well, since only undefined
  // falls through to auto. Once the attempt is over, wanted is cleared and the box follows the
  // state again: the new answer, or the old value where none came.
  async function chooseAuto(on: boolean): Promise<void> {
    setWanted(on);
    await attempt(async () => setState(await mivo.setAutoUpdates(on)));
    setWanted(undefined);
  }
  // Unsaved changes come first: where finishChanges says no, the sheet closes and main isn't asked
  // to install.
  const install = () =>
    attempt(async () => {
      // The notice of what could not be saved stands on the page below.
      if (!(await finishChanges())) return closeSheet();
      const answer = await mivo.installUpdate();
      // An accepted install clears an earlier refusal; otherwise the reason picks its words from
      // UPDATE_REFUSALS.
      setRefusal(answer.ok ? undefined : answer.reason);
    });

  return (
    <SettingsSection title={t("connections:updates.label")}>
      <div>
        <p className="updatesSection-version">
          {joinWithDots([
            t("connections:updates.version", { version: current }),
            t(UPDATE_RINGS[ring]),
          ])}
        </p>
        <p role="status">{tidyDots(updateStatusWords(state, t))}</p>
      </div>
      {refusal && <p role="alert">{t(UPDATE_REFUSALS[refusal])}</p>}
      {mode === "on" ? (
        <CheckBox
          checked={wanted ?? auto}
          hint={t("connections:updates.privacy")}
          onChange={chooseAuto}
        >
          {t("connections:updates.auto")}
        </CheckBox>
      ) : (
        <small>{t("connections:updates.privacy")}</small>
      )}
      {(downloaded || mode === "on") && (
        <Presses>
          {downloaded && (
            <Press busy={installing} onClick={install}>
              {t(installing ? "connections:updates.installing" : "connections:updates.restart")}
            </Press>
          )}
          {mode === "on" && (
            <Press
              busy={checking}
              disabled={installing}
              onClick={() => attempt(async () => setState(await mivo.checkForUpdates()))}
            >
              {t(checking ? "connections:updates.checking" : "connections:updates.checkNow")}
            </Press>
          )}
        </Presses>
      )}
    </SettingsSection>
  );
}
