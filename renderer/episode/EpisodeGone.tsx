import { useWords } from "../app/words.ts";
import { Press } from "../ui/Press.tsx";
import "./EpisodeGone.css";

/** In place of an episode that the folder no longer holds. */
export function EpisodeGone({ onBack }: { onBack(): void }) {
  const t = useWords();
  return (
    <div className="episodeGone">
      <p>{t("episode:gone.title")}</p>
      <Press onClick={onBack}>{t("episode:gone.back")}</Press>
    </div>
  );
}
