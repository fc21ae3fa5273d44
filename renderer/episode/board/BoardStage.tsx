import { useWords } from "../../app/words.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { StepHead } from "../ui/StepHead.tsx";

export interface BoardStageProps extends StepProps {
  money: EpisodeMoney;
  onFilm(): void;
}

export function BoardStage(_: BoardStageProps) {
  const t = useWords();
  return <StepHead sentence={t("episode:board.sentence")} />;
}
