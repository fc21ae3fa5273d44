import type { Character, Shot } from "../../../shared/records.ts";
import { lineText } from "../../../shared/shots/freshness.ts";
import { isUpright } from "../../../shared/show/formats.ts";
import { useWords } from "../../app/words.ts";
import { slotView } from "../../takes/slots.ts";
import { joinClasses } from "../../ui/classes.ts";
import { joinWithDots } from "../../ui/dots.ts";
import { IconButton } from "../../ui/IconButton.tsx";
import { CloseIcon } from "../../ui/icons.ts";
import { formatNumber } from "../../ui/money.ts";
import { Press } from "../../ui/Press.tsx";
import { Thumbnail } from "../../ui/Thumbnail.tsx";
import { speakerWords } from "../rules/speakers.ts";
import type { EpisodeData } from "../state/data.ts";
import { DevelopingPicture } from "../ui/DevelopingPicture.tsx";
import { FrameBox } from "../ui/FrameBox.tsx";
import { InspectorSection } from "../ui/InspectorSection.tsx";
import { PosterImage } from "../ui/PosterImage.tsx";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import { TileLabel } from "../ui/TileLabel.tsx";
import { FactList } from "./FactList.tsx";
import "./ShotInHand.css";

/** The selected shot: its picture on the board, and what the script says of it. */
export function ShotInHand({
  data,
  shot,
  n,
  onRewrite,
  onLetGo,
}: {
  data: EpisodeData;
  shot: Shot;
  n: number;
  onRewrite(): void;
  onLetGo(): void;
}) {
  const t = useWords();
  const { show, production, state, work, characters, writable } = data;
  const slot = { kind: "picture", productionId: production.id, shotId: shot.id } as const;
  const { shown, running } = slotView({ state }, slot);
  const isLarge = shown !== undefined || running !== undefined;
  const isOutOfDate =
    shown !== undefined &&
    work?.board.some(({ key, outOfDate }) => key === `picture:${shot.id}` && outOfDate);
  const where =
    show.places.find(({ id }) => id === shot.place)?.name ?? t("episode:script.nowhere");
  const upright = isUpright(show.format);
  return (
    <InspectorSection
      title={t("episode:script.shot", { n })}
      sentence={joinWithDots([
        t("episode:units.sec", { n: formatNumber(shot.durationSec) }),
        where,
      ])}
      corner={
        <IconButton label={t("episode:script.letGo")} onClick={onLetGo}>
          <CloseIcon />
        </IconButton>
      }
    >
      <div className={joinClasses("shotInHand", upright && "shotInHand-upright")}>
        <FrameBox
          format={show.format}
          className={joinClasses("shotInHand-frame", isLarge && "shotInHand-large")}
        >
          {shown !== undefined && (
            <div role="img" aria-label={t("episode:script.picture", { n })}>
              <PosterImage path={shown} />
            </div>
          )}
          {running && shown === undefined && <DevelopingPicture look={show.look} />}
          {!isLarge && <TileLabel>{t("episode:script.notDrawn")}</TileLabel>}
          {running && (
            <div className="shotInHand-status">
              <RunningTakeStatus take={running} />
            </div>
          )}
        </FrameBox>
        {isOutOfDate && <p className="shotInHand-behind">{t("episode:script.outOfDate")}</p>}
        <FactList
          stacked={upright}
          facts={[
            [t("episode:script.inIt"), <People key="who" shot={shot} characters={characters} />],
            [t("episode:script.where"), where],
            [t("episode:script.cameraWord"), shot.camera?.trim()],
            [t("episode:script.soundWord"), shot.sound?.trim()],
          ]}
        />
      </div>
      <SpokenLine shot={shot} characters={characters} />
      {writable && <Press onClick={onRewrite}>{t("episode:script.rewriteShot")}</Press>}
    </InspectorSection>
  );
}

interface Cast {
  shot: Shot;
  characters: readonly Character[];
}

function People({ shot, characters }: Cast) {
  const t = useWords();
  const people = shot.characters.flatMap((id) => characters.find((one) => one.id === id) ?? []);
  if (people.length === 0) return t("episode:script.nobody");
  return (
    <ul className="shotInHand-people">
      {people.map(({ id, name, images: [portrait] }) => (
        <li key={id}>
          <Thumbnail path={portrait} />
          {name}
        </li>
      ))}
    </ul>
  );
}

function SpokenLine({ shot, characters }: Cast) {
  const t = useWords();
  const { line } = shot;
  const text = lineText(shot);
  if (!line || (!text && line.characterId === undefined)) {
    return <p className="shotInHand-silent">{t("episode:script.noLine")}</p>;
  }
  const delivery = line.delivery?.trim();
  return (
    <figure className="shotInHand-line">
      <figcaption>
        {speakerWords(t, shot, characters)}
        {delivery && <i> ({delivery})</i>}
      </figcaption>
      <p className={text ? undefined : "shotInHand-unwritten"}>
        {text || t("episode:script.linePlaceholder")}
      </p>
    </figure>
  );
}
