/*
 * Draws pieces of the episode's interface with the data of one fixture show, so that tests can
 * open them in a browser. Takes, slot and note are picked out of the fixture once, when the module
 * loads, and the step and the sheet share them. Each scene stands in a `Desk`, which puts a fake
 * bridge in the page before its children render. Only the sheet keeps state of its own, so that
 * closing it and sending a note have a visible effect. The default export gives the scenes the
 * names by which tests ask for them.
 */
import { useState } from "react";
import type { FormatId, Take } from "../../../shared/records.ts";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { slotKeyOf, slotView } from "../../takes/slots.ts";
import { Press } from "../../ui/Press.tsx";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { CeilingNotice } from "./CeilingNotice.tsx";
import { ChangeNoteBox } from "./ChangeNoteBox.tsx";
import { CloserPicture } from "./CloserPicture.tsx";
import { FrameBox } from "./FrameBox.tsx";
import { InspectorSection } from "./InspectorSection.tsx";
import { MaybeBilledNote } from "./MaybeBilledNote.tsx";
import { PosterImage } from "./PosterImage.tsx";
import { ProgressBar } from "./ProgressBar.tsx";
import { RunningTakeStatus } from "./RunningTakeStatus.tsx";
import { StepHead } from "./StepHead.tsx";
import { TakeChooser } from "./TakeChooser.tsx";
import { TakeSheet } from "./TakeSheet.tsx";
import { TileBadge } from "./TileBadge.tsx";
import { TileLabel } from "./TileLabel.tsx";
import { VideoPlayer } from "./VideoPlayer.tsx";
import { Workspace } from "./Workspace.tsx";

/**
 * Looks a take up by its id in the fixture's generations. It is called while the module loads, so
 * an id that the fixture no longer has stops the whole gallery with that id in the message,
 * instead of drawing pieces without a take.
 */
const takeNamed = (id: string): Take => {
  const take = lastBoatHome.generations.find((one) => one.id === id);
  if (!take) throw new Error(`no take ${id}`);
  return take;
};
/**
 * One object for both `slotView` and `slotKeyOf`, so the takes on show and the place of the note
 * belong to the same shot. `as const` keeps `kind` the literal "picture" rather than any string.
 */
const slot = { kind: "picture", productionId: "prod_3", shotId: "shot_3x2" } as const;
/**
 * The default stands in only where the view leaves `shown` undefined. It keeps the type a plain
 * string for the pictures that take it as their `path`.
 */
const { takes, held, shown = "" } = slotView({ state: lastBoatHome }, slot);
/**
 * Used three times: in the badge of a tile, in the inspector's second note box, and in the sheet
 * as the take that a sent note leads to.
 */
const running = takeNamed("gen_clip3x4");
/**
 * A copy, so the fixture's own record stays as it is. `provider` comes after the spread and
 * therefore wins over what the take had.
 */
const lost = { ...takeNamed("gen_clip3x6"), provider: "byteplus" } as const;

/**
 * Spread into the step's chooser and into the sheet. `onChoose` does nothing, so a press on a take
 * leaves `held` as it was. The sheet sets its own `format` after the spread, which is how the wide
 * one gets past "vertical".
 */
const choice = { takes, held, writable: true, format: "vertical", onChoose() {} } as const;
/**
 * A note box before anything is sent: no newest take and none running. Whoever spreads it adds a
 * hint, and sets `running` after the spread to show a take on its way.
 */
const note = {
  label: "What should change?",
  placeholder: "Say it as you would to the illustrator: “her coat is red”, “only one moon”.",
  place: {
    productionId: "prod_3",
    of: slotKeyOf(slot),
    newest: undefined,
  },
  press: "Redraw this shot",
  usd: 0.05,
  disabled: false,
  running: undefined,
  // Leaves the words in the page as the global `sent`, where a test reads them with
  // `page.evaluate("sent")`. No request goes out. `void` drops the object that `Object.assign`
  // returns.
  onSend: (words: string) => void Object.assign(globalThis, { sent: words }),
};

/**
 * A whole step at the height of the window, with its pieces side by side in different states:
 * tiles that are out of date, running, not drawn yet and wide, and a note box both idle and with
 * its take running. `done` is an object with a `use` method that gives a fixed 0.42, so the bar
 * stands still and a test can read that very number from it. The presses in the head do nothing.
 */
const Step = () => (
  <Desk boot={{ project: lastBoatHome }}>
    <div style={{ display: "flex", flexDirection: "column", height: "100vh" }}>
      <StepHead
        sentence="Draw the look, the cast and the places, then a picture for every shot, then hear every line. Play the board to watch your episode before anything is filmed."
        note={<CeilingNotice id="ceiling" money={{ ceiling: 9, change() {} }} />}
      >
        <Press>Redraw the one out of date</Press>
        <PricedButton go usd={0.2} disabled onPress={() => {}}>
          Draw the board · 5 pictures
        </PricedButton>
      </StepHead>
      <Workspace
        stage={
          <>
            <div style={{ display: "grid", gridTemplateColumns: "repeat(4, 151px)", gap: 12 }}>
              <FrameBox format="vertical">
                <PosterImage path={shown} />
                <TileBadge tone="caution">Out of date</TileBadge>
              </FrameBox>
              <FrameBox format="vertical">
                <TileBadge>
                  <RunningTakeStatus take={running} />
                </TileBadge>
              </FrameBox>
              <FrameBox format="vertical">
                <TileLabel>Drawn once the look is chosen</TileLabel>
              </FrameBox>
              <FrameBox format="series">
                <PosterImage path={shown} />
              </FrameBox>
            </div>
            <ProgressBar
              words="Putting the board together on this Mac…"
              done={{ use: () => 0.42 }}
            />
            <MaybeBilledNote take={lost} />
          </>
        }
        inspectorLabel="Shot 2"
        inspector={
          <>
            <InspectorSection title="Shot 2" sentence="4 s · close-up, slow push in">
              <TakeChooser {...choice} label="Takes · Shot 2" />
            </InspectorSection>
            <InspectorSection title="The next one">
              <ChangeNoteBox {...note} hint="The picture is changed, not drawn anew." />
            </InspectorSection>
            <InspectorSection title="On its way">
              <ChangeNoteBox {...note} running={running} />
            </InspectorSection>
          </>
        }
      />
    </div>
  </Desk>
);

/**
 * The sheet over one shot, in the format that is asked for. It goes from open to closed, and from
 * no take to one on its way, and nothing here leads back: to start over it has to be drawn anew.
 */
function Sheet({ format }: { format: FormatId }) {
  const [open, setOpen] = useState(true);
  // Undefined until a note is sent. From then on it is the fixture's running take, handed down
  // both as `running` and as the place's `newest`, so the two cannot disagree.
  const [made, setMade] = useState<Take>();
  // Plays the part of a request that succeeds at once: the words are kept for the test, then the
  // running take appears. With "One moon", `sent` becomes "One moon" and the sheet is rendered
  // again with a take on its way.
  const onSend = (words: string) => {
    note.onSend(words);
    setMade(running);
  };
  // The order of the props matters: what follows a spread replaces what it brought. `format` has
  // to come after `choice`, and `place`, `running` and `onSend` after `note`, or the sheet would
  // stay in its state before sending. Once `open` is false the sheet is taken out of the page
  // rather than hidden.
  return (
    <Desk boot={{ project: lastBoatHome }}>
      {open && (
        <TakeSheet
          {...choice}
          format={format}
          shot={2}
          what="Picture"
          description="Ines at the booth window, holding a ticket to the light."
          media={<CloserPicture path={shown} label="Shot 2" format={format} />}
          change={{
            ...note,
            place: { ...note.place, newest: made },
            hint: "The picture is changed.",
            running: made,
            onSend,
          }}
          onClose={() => setOpen(false)}
        />
      )}
    </Desk>
  );
}

/**
 * The player on a film whose timing the fake bridge answers. It starts at 1, which at 25 frames a
 * second is the timecode 00:00:01:00 that its test expects.
 */
const Player = () => (
  <Desk
    answers={{
      // The numbers have to agree with each other: 100 frames at 25/1 a second make the 4 seconds
      // of `durationSec`. Another rate here would change how the player counts frames. 1080 by
      // 1920 is upright, as the "vertical" format of the player is.
      mediaTiming: () => ({
        rate: { num: 25, den: 1 },
        frames: 100,
        durationSec: 4,
        width: 1080,
        height: 1920,
        variable: false,
        hasAudio: true,
      }),
    }}
  >
    <div style={{ height: 560, padding: 24 }}>
      <VideoPlayer
        path="media/1.mp4"
        version={1}
        format="vertical"
        label="The board of episode 3, played"
        at={1}
        caption="Shot 3 · picked"
      />
    </div>
  </Desk>
);

/**
 * The file's own address goes along because the gallery is built from it. The keys become the
 * names that `draw` accepts in a test, checked by type, so renaming one means renaming it there
 * too. Each value is a function: only the scene that is asked for gets rendered.
 */
export default drawings(import.meta.url, {
  step: () => <Step />,
  sheet: () => <Sheet format="vertical" />,
  wideSheet: () => <Sheet format="series" />,
  player: () => <Player />,
});
