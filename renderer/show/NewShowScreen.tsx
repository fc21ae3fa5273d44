import { useWords } from "../app/words.ts";
import { BackIcon } from "../ui/icons.ts";
import { Press } from "../ui/Press.tsx";
import "./NewShowScreen.css";

export function NewShowScreen({ onBack }: { onBack: () => void }) {
  const t = useWords();
  return (
    <main className="newShow">
      <Press look="quiet" onClick={onBack}>
        <BackIcon />
        {t("show:new.back")}
      </Press>
      <h1>{t("show:new.title")}</h1>
    </main>
  );
}
