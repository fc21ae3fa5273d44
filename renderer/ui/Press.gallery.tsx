/*
 * Draws the presses for the gallery and for the tests, which pick a drawing by its name. Two small
 * components count what gets through in an output element, whose role is status, so a test can
 * read the number from the page. The states drawing keeps no count: it sets the looks of a press
 * side by side, with the props that States hands to each child function.
 */
import { useState } from "react";
import { drawings } from "../gallery/drawings.ts";
import { States } from "../gallery/States.tsx";
import { UndoIcon } from "./icons.ts";
import { Press, type PressProps } from "./Press.tsx";
import { PriceChip } from "./PriceChip.tsx";
import { PricedButton } from "./PricedButton.tsx";

/**
 * The first press takes sent from 0 to 1, which leaves the press busy for good. A busy Press swaps
 * its handler for one that just prevents the default, so the output stays at 1 however often it is
 * pressed.
 */
function Sending({ look = "plain" }: Pick<PressProps, "look">) {
  const [sent, setSent] = useState(0);
  return (
    <>
      <Press look={look} busy={sent > 0} onClick={() => setSent(sent + 1)}>
        Send
      </Press>
      <output>{sent}</output>
    </>
  );
}

/** What comes under the press once it has paid can be paid for as well. */
function Paying() {
  // Nothing here makes the button busy or disabled after a payment, so a key repeat that got
  // through would show as a higher count.
  const [paid, setPaid] = useState(0);
  return (
    <>
      <PricedButton go usd={0.2} onPress={() => setPaid(paid + 1)}>
        Draw the next
      </PricedButton>
      <output>{paid}</output>
    </>
  );
}

export default drawings(import.meta.url, {
  sending: () => <Sending />,
  sendingInSentence: () => <Sending look="text" />,
  paying: () => <Paying />,
  // The state is spread after the props written here, so where both set the same one, the state
  // wins.
  states: () => (
    <>
      <States name="The go press">
        {(state) => (
          <Press look="go" price={<PriceChip usd={0.2} />} {...state}>
            Draw the board
          </Press>
        )}
      </States>
      <States name="A press">{(state) => <Press {...state}>Accept the plan</Press>}</States>
      <States name="A paid press">
        {(state) => (
          <Press price={<PriceChip usd={0.04} upTo />} {...state}>
            Redraw this shot
          </Press>
        )}
      </States>
      <States name="A quiet press">
        {(state) => (
          <Press look="quiet" {...state}>
            <UndoIcon />
            Undo
          </Press>
        )}
      </States>
      <States name="In a sentence">
        {(state) => (
          <p>
            It costs too much.{" "}
            <Press look="text" {...state}>
              Change the ceiling
            </Press>
          </p>
        )}
      </States>
      <States name="At work">
        {(state) => (
          <Press look="go" busy {...state}>
            Drawing
          </Press>
        )}
      </States>
      <States name="On paper">
        {(state) => (
          <div className="paper" style={{ padding: 12 }}>
            <Press {...state}>Accept the plan</Press>
            <Press look="quiet" {...state}>
              Cancel
            </Press>
          </div>
        )}
      </States>
    </>
  ),
});
