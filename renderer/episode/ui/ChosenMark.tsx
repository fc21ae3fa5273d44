import { useWords } from "../../app/words.ts";
import { CHECK_MARK } from "../../ui/checkMark.tsx";
import "./ChosenMark.css";

/** Under the take that its slot holds. */
export function ChosenMark() {
  const t = useWords();
  return (
    <span className="chosenMark">
      {CHECK_MARK} {t("episode:board.chosen").replace("✓ ", "")}
    </span>
  );
}
