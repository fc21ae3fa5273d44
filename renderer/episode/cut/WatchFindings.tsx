/*
 * Lists what the watch found, one row for a finding whose shot is still in the episode, and offers
 * the remedies beside it. The caller passes the whole list of findings and the flag left decides
 * which part is shown, so the same list can be drawn twice without repeating a row's purpose. A
 * row then goes through three cases in order: kept by the creator, out of date, or still to be
 * dealt with. Remedies leave by two ways: edits.act changes the shot or keeps the difference, and
 * the take sender has the picture drawn again.
 */
import type { Shot, WatchFinding } from "../../../shared/records.ts";
import { differs } from "../../../shared/writer/watch.ts";
import { partsAroundShot, useWords } from "../../app/words.ts";
import { itemPrices } from "../../takes/plan.ts";
import { speakerAmong } from "../../takes/requests/pieces.ts";
import { joinClasses } from "../../ui/classes.ts";
import { Press } from "../../ui/Press.tsx";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { originalityState } from "../rules/originality.ts";
import { itemShotId } from "../rules/steps.ts";
import { findingStale, hasDifference, isLeft, isOpenFinding, isToMend } from "../rules/watch.ts";
import { useShotSelection } from "../state/selection.ts";
import { useTakeSender } from "../state/sender.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { whyOver } from "../ui/whyOver.ts";
import { FindingText } from "./FindingText.tsx";
import "./WatchFindings.css";

interface WatchFindingsProps extends StepProps {
  money: EpisodeMoney;
  findings: readonly WatchFinding[];
  /** The differences that the creator kept, in place of what is to be done. */
  left?: boolean;
  onGo(shotId: string): void;
}

export function WatchFindings({ findings, left = false, ...props }: WatchFindingsProps) {
  const { shots } = props.data;
  const { shotId } = useShotSelection();
  // A finding whose shot has been removed is dropped here, since a row needs the shot for its
  // number, its speaker and its buttons.
  const shown = findings.filter(left ? isLeft : isOpenFinding).flatMap((finding) => {
    const shot = shots.find(({ id }) => id === finding.shotId);
    return shot ? { finding, shot } : [];
  });
  // No empty list is left in the page, so a caller can place this without checking first.
  if (shown.length === 0) return null;
  return (
    <ul className="watchFindings">
      {shown.map(({ finding, shot }) => {
        // Kept findings and stale ones share the look of something past; the shot in hand is
        // marked apart from that, so a row can have both classes.
        const isPast = left || findingStale(finding, shot);
        return (
          <li
            key={shot.id}
            className={joinClasses(
              isPast && "watchFindings-past",
              shot.id === shotId && "watchFindings-held",
            )}
          >
            <Finding {...props} finding={finding} shot={shot} left={left} />
          </li>
        );
      })}
    </ul>
  );
}

type FindingProps = Omit<WatchFindingsProps, "findings" | "left"> & {
  finding: WatchFinding;
  shot: Shot;
  left: boolean;
};

function Finding({ data, edits, money, finding, shot, left, onGo }: FindingProps) {
  const t = useWords();
  const { production, shots, characters, writable } = data;
  const ids = { productionId: production.id, shotId: shot.id };
  // The number comes from where the shot stands now, not from the number stored in the finding:
  // index 2 gives shot 3. The search is by identity, so shot has to be the very object from
  // data.shots; a copy would give 0.
  const n = shots.indexOf(shot) + 1;
  const speaker = speakerAmong(shot, characters);
  const name = speaker?.name ?? t("episode:watch.speaker");
  const go = () => onGo(shot.id);

  const mouth = (
    <FindingText text={partsAroundShot("episode:watch.mouth", { n, name })} onGo={go} />
  );
  // Kept findings are settled before staleness is looked at. One without a difference in looks
  // falls back to the sentence about the mouth, so the row is not empty.
  if (left) return differs(finding) ? <Difference finding={finding} n={n} onGo={go} /> : mouth;
  // A stale finding gets a single sentence and no buttons, because what it says was found in
  // another state of the shot.
  if (findingStale(finding, shot)) {
    return <FindingText text={partsAroundShot("episode:watch.changed", { n })} onGo={go} />;
  }
  // These parts are tested one by one, so a finding can show several. A held finding reads
  // differently once the shot is still: the plain sentence about the mouth gives way to one with a
  // press that clears both still and lips. Redraw and leave come last and need a writable project.
  return (
    <>
      {finding.held && !shot.still && mouth}
      {finding.held && shot.still && (
        <>
          <FindingText text={partsAroundShot("episode:watch.held", { n, name })} onGo={go} />
          {writable && (
            <Press
              small
              onClick={() =>
                edits.act({
                  type: "editShowShot",
                  ...ids,
                  patch: { still: undefined, lips: undefined },
                })
              }
            >
              {t("episode:watch.moving")}
            </Press>
          )}
        </>
      )}
      {finding.redraw && (
        <FindingText text={partsAroundShot("episode:watch.redrawMouth", { n, name })} onGo={go} />
      )}
      {hasDifference(finding) && <Difference finding={finding} n={n} onGo={go} />}
      {writable && isToMend(finding) && (
        <>
          <Redraw data={data} money={money} shot={shot} />
          <Press small look="quiet" onClick={() => edits.act({ type: "leaveWatchDrift", ...ids })}>
            {t("episode:watch.leave")}
          </Press>
        </>
      )}
    </>
  );
}

/** How somebody looks otherwise than in the cast's pictures. */
function Difference({
  finding: { aged, drift },
  n,
  onGo,
}: {
  finding: WatchFinding;
  n: number;
  onGo(): void;
}) {
  // With aged set, its members fill the sentence and drift follows as an addition: name Ines, age
  // 20, portrait 37, then "no scarf". Without it, drift is itself what the sentence tells.
  return aged ? (
    <FindingText
      text={partsAroundShot("episode:watch.aged", { n, ...aged })}
      more={drift}
      onGo={onGo}
    />
  ) : (
    <FindingText text={partsAroundShot("episode:watch.drift", { n, finding: drift })} onGo={onGo} />
  );
}

function Redraw({ data, money, shot }: Pick<FindingProps, "data" | "money" | "shot">) {
  const t = useWords();
  const sender = useTakeSender(data);
  // There is no item while the work is not known or the board has none for this shot; the button
  // then stays disabled and its press does nothing.
  const item = data.work?.board.find((one) => itemShotId(one) === shot.id);
  const { usd } = itemPrices(data, item, undefined);
  // Just an exact false blocks the press. Any other state, such as one not known yet, leaves it to
  // the remaining conditions.
  const isUnchecked = originalityState(data) === false;
  // Where both the check and the money stand in the way, the title names the check. The item is
  // sent with replace because the shot may already have a picture.
  return (
    <PricedButton
      small
      usd={usd}
      waiting={sender.busy}
      disabled={!item || isUnchecked || money.over(usd)}
      title={isUnchecked ? t("episode:board.afterCheck") : whyOver(t, money, usd)}
      busy={item?.running ?? false}
      onPress={() => item && void sender.send([item], { replace: true })}
    >
      {t("episode:watch.redraw")}
    </PricedButton>
  );
}
