import { useWords } from "../../app/words.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { StepHead } from "../ui/StepHead.tsx";

export interface FilmStageProps extends StepProps {
  money: EpisodeMoney;
  onBoard(): void;
  onCut(): void;
}

export function FilmStage(_: FilmStageProps) {
  const t = useWords();
  return <StepHead sentence={t("episode:film.sentence")} />;
}
