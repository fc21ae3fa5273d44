/*
 * Lays out the top of a show's page: a poster beside the title, the facts, the logline, the source
 * and the next action. The logline and what follows it are handed to the crew's part as children,
 * so they give way while a change of the crew is decided there. The title is handed over
 * separately and stays. The props are those of the next action, which gets them whole.
 */
import type { ComponentProps } from "react";
import type { Show } from "../../shared/records.ts";
import { isUpright } from "../../shared/show/formats.ts";
import { seasonLength } from "../../shared/show/season.ts";
import { useWords } from "../app/words.ts";
import { crewLabel, useCrewReleases } from "../ui/crews.ts";
import { joinWithDots } from "../ui/dots.ts";
import { FormatGlyph } from "../ui/FormatGlyph.tsx";
import { MediaView } from "../ui/MediaView.tsx";
import { lengthWords, showTitleText } from "../ui/wording/shows.ts";
import { InlineField } from "./InlineField.tsx";
import { showText } from "./rules/texts.ts";
import { ShowCrew } from "./ShowCrew.tsx";
import { ShowNextAction } from "./ShowNextAction.tsx";
import { ShowSource } from "./ShowSource.tsx";
import "./ShowHead.css";

/** What the show is, and what comes next in it. */
export function ShowHead(props: ComponentProps<typeof ShowNextAction>) {
  const { project, show, edits } = props;
  const t = useWords();
  // Without a plan the title is plain text and there is no logline. With one, both can be edited,
  // but an empty logline is drawn only for someone who can fill it: "  " counts as empty and is
  // hidden from a reader.
  const hasPlan = show.plan.length > 0;
  return (
    <div className="showHead">
      <Poster show={show} />
      <div>
        <ShowCrew
          project={project}
          show={show}
          edits={edits}
          facts={<Facts show={show} />}
          title={
            <h1>
              {hasPlan ? (
                <InlineField
                  text={showText("title")}
                  label={t("show:page.titleLabel")}
                  placeholder={t("show:page.untitled")}
                  edits={edits}
                  required
                  wrap
                />
              ) : (
                showTitleText(show)
              )}
            </h1>
          }
        >
          {hasPlan && (show.logline.trim() || edits) && (
            <div className="showHead-logline">
              <InlineField
                text={showText("logline")}
                label={t("show:page.loglineLabel")}
                edits={edits}
                multiline
              />
            </div>
          )}
          <ShowSource show={show} />
          <ShowNextAction {...props} />
        </ShowCrew>
      </div>
    </div>
  );
}

/**
 * Shows the look of the show or, as long as it has none, a glyph of its format with a few words. A
 * format that isn't upright gets the wide box and a smaller glyph, 26 instead of 44.
 */
function Poster({ show: { format, frame, look } }: { show: Show }) {
  const t = useWords();
  const upright = isUpright(format);
  return (
    <div className={upright ? "showHead-poster" : "showHead-poster showHead-poster-wide"}>
      {look ? (
        <MediaView path={look} />
      ) : (
        <p>
          <FormatGlyph format={format} frame={frame} size={upright ? 44 : 26} />
          {t("show:page.posterEmpty")}
        </p>
      )}
    </div>
  );
}

/**
 * The line that names the crew. A film has no count of episodes, and the `false` in that position
 * stands for a part to leave out.
 */
function Facts({ show }: { show: Show }) {
  const { format, targetSec, style } = show;
  const t = useWords();
  const releases = useCrewReleases();
  return (
    <p>
      {joinWithDots([
        t(`show:format.${format}.name`),
        format !== "film" && t("show:page.episodes", { count: seasonLength(show) }),
        lengthWords(targetSec),
        t(`show:style.${style}`),
        crewLabel(t, show, releases),
      ])}
    </p>
  );
}
