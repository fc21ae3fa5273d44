import { useWords } from "../../app/words.ts";
import type { StepProps } from "../stepProps.ts";
import { StepHead } from "../ui/StepHead.tsx";

export interface ScriptStageProps extends StepProps {
  onBoard(): void;
}

export function ScriptStage(_: ScriptStageProps) {
  const t = useWords();
  return <StepHead sentence={t("episode:script.sentence")} />;
}
