import { useWords } from "../../app/words.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { StepHead } from "../ui/StepHead.tsx";

export interface CutStageProps extends StepProps {
  money: EpisodeMoney;
  onFilm(): void;
  onOpenEpisode(productionId: string): void;
}

export function CutStage(_: CutStageProps) {
  const t = useWords();
  return <StepHead sentence={t("episode:cut.sentence")} />;
}
