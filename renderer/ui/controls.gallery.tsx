/*
 * Draws the controls that set a value, for the gallery and for the keyboard test. Chosen and
 * Season hold the value that their control shows, so these two really move when used. The values
 * drawing is the short one that the test walks through by key, and the all drawing shows the whole
 * set in its states, on the desk and on paper.
 */
import { useState } from "react";
import { drawings } from "../gallery/drawings.ts";
import { States } from "../gallery/States.tsx";
import { CheckBox } from "./CheckBox.tsx";
import { Choice } from "./Choice.tsx";
import { Field, TextArea } from "./Field.tsx";
import { Leaf } from "./Leaf.tsx";
import { MenuItem } from "./MenuItem.tsx";
import { MenuPress } from "./MenuPress.tsx";
import { MenuSeparator } from "./MenuSeparator.tsx";
import { Progress } from "./Progress.tsx";
import { Slider } from "./Slider.tsx";
import { Stepper } from "./Stepper.tsx";

/**
 * The words serve as the value too, so they must differ from one another.
 */
const LOOKS = ["Photoreal", "Noir", "Painted"].map((words) => ({ value: words, words }));
/**
 * The name is both the value and the bold heading. To the type checker a row is a plain list of
 * strings and not a pair, hence the fallback for the name.
 */
const CREWS = [
  ["Studio", "The best pictures and performances we measured."],
  ["Express", "Good pictures and lively action, for less."],
].map(([name = "", blurb]) => ({
  value: name,
  words: (
    <>
      <b>{name}</b>
      <p>{blurb}</p>
    </>
  ),
}));

/**
 * Each one drawn keeps its own choice, so picking in the chips leaves the segments as they are,
 * though both offer the same list.
 */
function Chosen({ look }: { look: "segments" | "chips" | "cards" }) {
  const options = look === "cards" ? CREWS : LOOKS;
  // Starts at the second option, "Noir" or "Express", so there is a neighbour to move to on at
  // least one side. The keyboard test counts on it: one arrow to the right of "Noir" is "Painted",
  // and the next one wraps to "Photoreal".
  const [value, setValue] = useState(options[1]?.value);
  return <Choice look={look} options={options} value={value} label={look} onChange={setValue} />;
}

/**
 * Starts one below the top: the first press on more goes from 29 to 30, and from then on atMost
 * makes the Stepper ignore that press. The test presses twice and expects 30.
 */
function Season() {
  const [episodes, setEpisodes] = useState(29);
  return (
    <Stepper
      label="Episodes"
      less="Fewer episodes"
      more="More episodes"
      atMost={episodes >= 30}
      onStep={(step) => setEpisodes(episodes + step)}
    >
      {episodes}
    </Stepper>
  );
}

/**
 * Drawn twice in the all drawing, once on the desk and once on paper. The fields take default
 * values and no handler, so each place keeps its own typed text.
 */
const fields = (
  <>
    <States name="A field">
      {(state) => (
        <div style={{ width: 200 }}>
          <TextArea defaultValue="only one moon" {...state} />
        </div>
      )}
    </States>
    <States name="Text edited in place">
      {(state) => (
        <div style={{ width: 200, font: "var(--prose)" }}>
          <Field inPlace defaultValue="Tonight she follows him." {...state} />
        </div>
      )}
    </States>
  </>
);

export default drawings(import.meta.url, {
  // The order matters to the keyboard test, which counts Tabs from the top: two reach the press
  // for more episodes, and the next one enters the chips at the chosen look.
  values: () => (
    <>
      <Season />
      <Chosen look="chips" />
    </>
  ),
  // The slider is held at 25 by its fixed value, and its empty handler is there because React
  // warns of a value without one. The menu's items are built from a function, so that each can
  // close the menu it stands in.
  all: () => (
    <>
      {fields}
      <States name="On, off">
        {(state) => (
          <CheckBox defaultChecked hint="Prices stay the same." onChange={() => {}} {...state}>
            Show accounts in preview
          </CheckBox>
        )}
      </States>
      <States name="A level">
        {(state) => (
          <div style={{ width: 200 }}>
            <Slider label="Music" value={25} shown="25%" onChange={() => {}} {...state} />
          </div>
        )}
      </States>
      <div style={{ display: "flex", flexWrap: "wrap", gap: 24, padding: 24 }}>
        <Chosen look="segments" />
        <Chosen look="chips" />
        <Season />
        <MenuPress
          menu="The show’s crew"
          items={(close) => (
            <>
              <MenuItem onSelect={close}>
                Adjust this crew…<small>Its models, its pace and its sound</small>
              </MenuItem>
              <MenuSeparator />
              <MenuItem checked right="5 s" onSelect={close}>
                Take 3
              </MenuItem>
              <MenuItem checked={false} right="6 s" onSelect={close}>
                Take 2
              </MenuItem>
              <MenuItem disabled onSelect={close}>
                Your crews…
              </MenuItem>
            </>
          )}
        >
          Crew
        </MenuPress>
        <div style={{ width: 200 }}>
          <Progress value={0.62} />
        </div>
        <Chosen look="cards" />
      </div>
      <div className="paper" style={{ margin: 24 }}>
        {fields}
      </div>
      <div style={{ width: 560, padding: 24 }}>
        <Leaf
          label="The idea, in a sentence or two"
          aside="4 words"
          defaultValue="A ferry clerk notices"
          autoFocus
        />
      </div>
    </>
  ),
});
