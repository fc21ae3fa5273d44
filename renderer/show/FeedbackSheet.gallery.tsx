/*
 * Draws the feedback sheet in the gallery, inside the whole app and with made-up notes. `note` and
 * `state` supply defaults that each drawing overrides where it differs, and `Sheet` opens the
 * sheet and answers the app's requests with that state.
 */
import type { FeedbackNote, FeedbackState } from "../../shared/feedback.ts";
import { App } from "../app/App.tsx";
import { openFeedback } from "../app/sheets.ts";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { lastBoatHome } from "../takes/lastBoatHome/show.fixture.ts";

/**
 * The id is filled up to 26 characters: "1" becomes fifteen zeros and a 1 after the ten fixed
 * ones. `members` comes last, so it wins over the defaults.
 */
const note = (place: string, members: Partial<FeedbackNote>): FeedbackNote => ({
  id: `01JF8QK3ZP${place.padStart(16, "0")}`,
  reference: "01JF8-QK3ZP",
  kind: "idea",
  text: "I would like to hear the whole episode with only the voices, before I choose the music.",
  at: "2026-12-14T09:30:00.000Z",
  delivery: "sent",
  unseen: false,
  ...members,
});

const notes = [
  note("1", {
    status: "answered",
    reply: {
      text: "Good thought. Turn the music down to nothing on the cut and play it: from the next version on it stays there until you choose.",
      at: "2026-12-16T09:30:00.000Z",
    },
    fixedIn: "1.4.1",
    unseen: true,
  }),
  note("2", {
    kind: "confusing",
    reference: "01JEZ-7M2VA",
    at: "2026-12-11T09:30:00.000Z",
    text: "I was not sure whether closing the window stops the drawing.",
    delivery: "unconfirmed",
    problem: "offline",
  }),
];

/**
 * `unseen` is 1 to agree with the single unseen note above; a drawing that replaces `notes` has to
 * set both.
 */
const state = (members: Partial<FeedbackState> = {}): FeedbackState => ({
  notes,
  mac: { macos: "26.2", chip: "arm64" },
  version: "1.4.0",
  language: "en",
  unseen: 1,
  fixedHere: [],
  ...members,
});

const Sheet = ({
  known = state(),
  ...opening
}: { known?: FeedbackState } & Parameters<typeof openFeedback>[0]) => {
  // Asked for before `App` renders. Both answers give the same state, so having seen the notes
  // changes nothing in the drawing.
  openFeedback(opening);
  return (
    <Desk
      boot={{ project: lastBoatHome }}
      answers={{ feedback: () => known, seenFeedback: () => known }}
    >
      <App />
    </Desk>
  );
};

export default drawings(import.meta.url, {
  write: () => <Sheet from="bar" start="idea" />,
  notes: () => <Sheet from="bar" notes />,
  none: () => <Sheet from="menu" notes known={state({ notes: [], unseen: 0 })} />,
});
