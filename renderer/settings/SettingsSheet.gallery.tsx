/*
 * Draws the settings sheet in its notable states, for the gallery and for the tests that open
 * these drawings by name. Each drawing puts the whole app on a fake desk over an open show, then
 * opens the sheet the way the app does. The base answers come from one fake bridge, and the
 * fixtures below spread them and replace just the fields that a state needs. Accounts go to the
 * desk twice, as boot data and as answers, both made from the same connected value so that they
 * agree.
 */
import { useEffect } from "react";
import type { AppInfo } from "../../shared/bridge.ts";
import type { StatsView } from "../../shared/counts.ts";
import type { FeedbackState } from "../../shared/feedback.ts";
import type { ProviderId } from "../../shared/records.ts";
import type { UpdateState } from "../../shared/updates.ts";
import { App } from "../app/App.tsx";
import { type Answers, fakeBridge } from "../app/bridge.fixture.ts";
import { openSettings } from "../app/sheets.ts";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { lastBoatHome } from "../takes/lastBoatHome/show.fixture.ts";
import { accountDesk, accounts, type Connected, holding } from "./accounts/accounts.fixture.ts";

/**
 * The base answers are awaited while the module loads, so that the fixtures can be plain constants
 * and the drawings need not wait.
 */
const usual = fakeBridge();
const counts = await usual.mivo.stats();
const updates = await usual.mivo.updateState();
const feedback = await usual.mivo.feedback();

/**
 * With nothing given, the sheet shows no connected account and the usual answers. Own answers are
 * spread after those of the accounts, so they win where both define one.
 */
interface SettingsProps {
  connected?: Connected;
  answers?: Partial<Answers>;
  info?: AppInfo;
  at?: ProviderId;
}

/** Over an open show, on a desk that takes keys. */
const Settings = ({ connected, answers, info = usual.mivo.boot.info, at }: SettingsProps) => (
  <Desk
    boot={{ project: lastBoatHome, providers: accounts(connected), info }}
    answers={{ ...accountDesk(connected), ...answers }}
  >
    <App />
    <Open at={at} />
  </Desk>
);

/**
 * Renders nothing and opens the sheet from an effect. It stands after App because React runs the
 * effects of earlier siblings first, so those of App have run on mount before the sheet is asked
 * for.
 */
function Open({ at }: { at: ProviderId | undefined }) {
  useEffect(() => openSettings(at), [at]);
  return null;
}

/**
 * The accounts differ on purpose: two tell a balance and ElevenLabs tells none, one came from a
 * browser sign-in and two from a pasted key.
 */
const some: Connected = {
  openrouter: { hint: "8f2c", origin: "oauth", ...holding(18.42) },
  elevenlabs: { hint: "3fa9", origin: "pasted" },
  runware: { hint: "77b0", origin: "pasted", ...holding(40) },
};

/**
 * Two error texts carry account details of their own, a piece of a key and an account number. The
 * test for hidden details looks for both, so hiding the hint alone would not pass.
 */
const refused: Connected = {
  openrouter: { hint: "8f2c", refused: true, error: "OpenRouter did not accept this key." },
  byteplus: { hint: "21cd", refused: true, error: "BytePlus 401: no such key ark-21cd" },
  elevenlabs: { hint: "3fa9", origin: "pasted", error: "Answer of account 17: strange" },
};

/**
 * One month waits to be sent while two have receipts, newest first. The September receipt stands
 * under the retired identifier and is still unanswered, so old and new identifiers and two
 * outcomes show at once.
 */
const sending: StatsView = {
  ...counts,
  on: true,
  answered: true,
  installId: "0d0ff0f2-6a0e-4f0b-9a51-1f6f6d6f3a10",
  retiredIds: ["5b1de3a4-09c4-4b37-9a0d-7be0b2e4c1aa"],
  waiting: { id: "msg_nov", month: "2026-11" },
  receipts: [
    {
      id: "msg_oct",
      month: "2026-10",
      at: "2026-11-01T08:00:00.000Z",
      outcome: "accepted",
      installId: "0d0ff0f2-6a0e-4f0b-9a51-1f6f6d6f3a10",
    },
    {
      id: "msg_sep",
      month: "2026-09",
      at: "2026-10-01T08:00:00.000Z",
      outcome: "unanswered",
      installId: "5b1de3a4-09c4-4b37-9a0d-7be0b2e4c1aa",
    },
  ],
};

/**
 * Only the first note is unseen, which has to agree with the total of 1 above it.
 */
const answered: FeedbackState = {
  ...feedback,
  unseen: 1,
  notes: ["7Q2M", "8R3N"].map((id) => ({
    id,
    reference: id,
    kind: "idea",
    text: "Let me film at night.",
    unseen: id === "7Q2M",
    at: "2026-12-01T09:30:00.000Z",
    delivery: "sent",
  })),
};

const ready: UpdateState = { ...updates, downloaded: "1.5.0" };

const MESSAGE = JSON.stringify({
  api_key: "phc_mivo",
  historical_migration: false,
  batch: [{ event: "mivo_month", properties: { month: "2026-11", episodes: 3, takes: 214 } }],
});

/**
 * Everything is going on at once: figures waiting, notes received and an update downloaded.
 */
const busy: Partial<Answers> = {
  stats: () => sending,
  // The answer repeats the id that was asked for but gives the November body for each, so a
  // receipt opened here shows the same bytes as the waiting month.
  statsBytes: (id) => ({ id, month: "2026-11", body: MESSAGE }),
  feedback: () => answered,
  updateState: () => ready,
};

const hideAccount = { ...usual.mivo.boot.info, hideAccount: true };

/**
 * The names of these drawings are what the tests pass to draw, so renaming one breaks its tests.
 */
export default drawings(import.meta.url, {
  new: () => <Settings />,
  full: () => <Settings connected={some} answers={busy} />,
  hidden: () => <Settings connected={some} answers={busy} info={hideAccount} />,
  failed: () => (
    <Settings
      connected={refused}
      answers={{
        // These figures can't be turned on in this state, unlike in the others where they are
        // merely off or on.
        stats: () => ({ ...counts, ready: false }),
        updateState: () => ({ ...updates, mode: "misplaced" }),
      }}
    />
  ),
  hiddenFailed: () => <Settings connected={refused} info={hideAccount} />,
  atAccount: () => <Settings connected={some} at="runware" />,
});
