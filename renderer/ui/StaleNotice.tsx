import { useWords } from "../app/words.ts";
import { Press } from "./Press.tsx";
import "./StaleNotice.css";

/** Under a field whose text main did not save: why, what stands in the record, and the way to take that. */
export function StaleNotice({
  id,
  refusal,
  now,
  onTake,
  saysKeep,
}: {
  id: string;
  refusal: string;
  now: string;
  onTake(): void;
  /** Also how to keep what stands in the field. */
  saysKeep?: boolean;
}) {
  const t = useWords();
  return (
    <span className="staleNotice" id={id}>
      <span role="alert">{refusal}</span>
      <span className="staleNotice-now">{t("common:stale.now", { text: now.trim() || "—" })}</span>
      <span>
        <Press look="text" onMouseDown={(event) => event.preventDefault()} onClick={onTake}>
          {t("common:stale.useTheirs")}
        </Press>{" "}
        {saysKeep && t("common:stale.keepMine")}
      </span>
    </span>
  );
}
