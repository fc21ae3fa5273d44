/*
 * Draws editable texts, a notice and priced buttons on a desk that holds the project
 * `lastBoatHome`. `fields` is the drawing that `EditableText.test.ts` types into; `states` sets
 * the variants side by side to be looked at. `textOf` ties a field to one member of the show, for
 * reading as well as for writing.
 */
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { lastBoatHome } from "../takes/lastBoatHome/show.fixture.ts";
import type { ShowText } from "./draftField.ts";
import { EditableText } from "./EditableText.tsx";
import { PricedButton } from "./PricedButton.tsx";
import { StaleNotice } from "./StaleNotice.tsx";

/**
 * The one key serves all three members, so what a field shows and what it saves cannot drift
 * apart. The patch names that key alone and leaves the rest of the show as it is.
 */
const textOf = (key: "title" | "logline" | "styleNote"): ShowText => ({
  at: ["show", key],
  // Undefined when the file has no show.
  read: ({ file }) => file.show?.[key],
  write: (_, text) => ({ type: "editShow", patch: { [key]: text } }),
});

/**
 * A fixed notice whose button does nothing; the live one comes up in `fields` when a save is
 * refused.
 */
const notice = (
  <StaleNotice
    id="notice"
    refusal="This changed while you were writing: your text was not saved."
    now="Last Ferry Home"
    saysKeep
    onTake={() => {}}
  />
);

export default drawings(import.meta.url, {
  // The last button gives Tab somewhere to go after the last field.
  fields: () => (
    <Desk boot={{ project: lastBoatHome }}>
      <main style={{ display: "grid", gap: 24, width: 420, padding: 40 }}>
        <EditableText text={textOf("title")} label="Title" writable wrap required />
        <EditableText text={textOf("logline")} label="Logline" writable multiline saysKeep />
        <EditableText text={textOf("styleNote")} label="Note" writable />
        <button type="button">After</button>
      </main>
    </Desk>
  ),
  // Draws the same fields once on the plain ground and once on `paper`. The title there reads as a
  // single space, to show `nothing` in place of a blank text. The prices run through an amount,
  // zero, null and undefined, which are four different cases for a button.
  states: () => (
    <Desk boot={{ project: lastBoatHome }}>
      {["", "paper"].map((ground) => (
        <main key={ground} className={ground} style={{ width: 520, margin: 24, padding: 24 }}>
          <EditableText text={textOf("logline")} label="Logline" writable multiline />
          {notice}
          <EditableText text={textOf("logline")} label="Logline" writable={false} />
          <EditableText
            text={{ ...textOf("title"), read: () => " " }}
            label="Title"
            writable={false}
            nothing="—"
          />
        </main>
      ))}
      <p style={{ display: "flex", gap: 12, padding: 24 }}>
        {([0.06, 0, null, undefined] as const).map((usd) => (
          <PricedButton key={String(usd)} usd={usd} upTo onPress={() => {}}>
            Draw it
          </PricedButton>
        ))}
        {([0.06, null, undefined] as const).map((usd) => (
          <PricedButton key={String(usd)} go asksAgain usd={usd} upTo onPress={() => {}}>
            Write it
          </PricedButton>
        ))}
        <PricedButton free onPress={() => {}}>
          Hear it
        </PricedButton>
      </p>
    </Desk>
  ),
});
