import type { Catalog } from "../../../shared/catalog/types.ts";
import { useWords } from "../../app/words.ts";
import { StepHead } from "./StepHead.tsx";

/** The head of a step without its plan: the prices are on their way, or a record can't be read as it is. */
export function UnpricedHead({
  sentence,
  catalog,
}: {
  sentence: string;
  catalog: Catalog | undefined;
}) {
  const t = useWords();
  return (
    <StepHead sentence={sentence}>
      {t(catalog ? "episode:money.unreadable" : "episode:money.reading")}
    </StepHead>
  );
}
