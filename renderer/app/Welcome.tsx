/*
 * Draws a fixed welcome page from the translated words, with the app's version filled into its
 * last line; the picture is decoration, and its empty `alt` makes screen readers pass over it.
 */
import { Wordmark } from "../ui/Wordmark.tsx";
import pier from "./pier.svg";
import { useStore } from "./store.tsx";
import { useWords } from "./words.ts";
import "./welcome.css";

export function Welcome() {
  const { version } = useStore().info;
  const t = useWords();

  return (
    <main className="welcome">
      <header>
        <Wordmark height={40} eyes="var(--accent)" />
        <h1>{t("show:welcome.line")}</h1>
        <p>{t("show:welcome.body")}</p>
      </header>
      <img src={pier} alt="" />
      <footer>
        <span>{t("show:welcome.promise")}</span>
        <span className="version">{t("show:welcome.version", { version })}</span>
      </footer>
    </main>
  );
}
