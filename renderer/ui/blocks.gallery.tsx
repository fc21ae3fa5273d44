/*
 * Lays the small building blocks of the pages out on one desk, with fixed sample data, so that
 * they can be looked at together. Blocks whose look depends on a value are repeated over a list of
 * values, and the icon button is drawn through States, which hands it the props of each state.
 * Nothing here holds state of its own or answers a press.
 */
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { States } from "../gallery/States.tsx";
import { CHECK_MARK } from "./checkMark.tsx";
import { ElapsedClock } from "./ElapsedClock.tsx";
import { FeedbackButton } from "./FeedbackButton.tsx";
import { FormatGlyph } from "./FormatGlyph.tsx";
import { IconButton } from "./IconButton.tsx";
import { CloseIcon } from "./icons.ts";
import { OnDot } from "./OnDot.tsx";
import { Poster } from "./Poster.tsx";
import { ReadingNotice } from "./ReadingNotice.tsx";
import { SectionHeading } from "./SectionHeading.tsx";
import { SettingsSection } from "./SettingsSection.tsx";
import { StepTrack } from "./StepTrack.tsx";
import { Thumbnail } from "./Thumbnail.tsx";

/**
 * The keys name the drawings, and each value is a function, so a drawing is built when it is
 * called for and not when the module loads.
 */
export default drawings(import.meta.url, {
  // The samples are picked to reach different branches. The step "done" lies past the last one and
  // leaves none current. The posters take a picture, a clip, a sound with its ending in capitals,
  // and no path at all, whose key falls back to an empty text. The heading is given its id by
  // hand, while each settings section makes its own, so two can stand on one page.
  all: () => (
    <Desk>
      <ReadingNotice reason="held" />
      <div style={{ padding: 24, display: "grid", gap: 24 }}>
        <SectionHeading
          id="a"
          title="Episodes"
          intro="Each episode goes from its script to a board, a film, then a cut you can post."
          right={<span>2 of 8 written</span>}
        />
        <div style={{ display: "grid", gridTemplateColumns: "repeat(4, 240px)", gap: 24 }}>
          {(["script", "film", "cut", "done"] as const).map((step) => (
            <StepTrack key={step} step={step} />
          ))}
        </div>
        <div style={{ display: "flex", gap: 12, height: 200 }}>
          {["a/ines-dusk.png", "a/clip.mp4", "a/voice.MP3", undefined].map((path) => (
            <div key={path ?? ""} style={{ width: 112 }}>
              <Poster path={path} />
            </div>
          ))}
          <div style={{ width: 112 }}>
            <Thumbnail path="a/pier-dusk.png" />
          </div>
          {(["vertical", "series", "film"] as const).map((format) => (
            <FormatGlyph key={format} format={format} />
          ))}
        </div>
        <div style={{ display: "flex", gap: 24, alignItems: "center" }}>
          <OnDot on />
          <OnDot on={false} />
          <ElapsedClock since="2026-12-14T21:40:00.000Z" />
          <span>{CHECK_MARK} Accepted on 14 December</span>
          <FeedbackButton />
          <FeedbackButton compact />
        </div>
        <div>
          <SettingsSection title="Language">English</SettingsSection>
          <SettingsSection title="Updates">Off</SettingsSection>
        </div>
      </div>
      <States name="An icon">
        {(state) => (
          <IconButton label="Close" {...state}>
            <CloseIcon />
          </IconButton>
        )}
      </States>
    </Desk>
  ),
});
