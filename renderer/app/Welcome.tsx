import { useEffect, useState } from "react";
import type { Language } from "../../shared/bridge.ts";
import { Wordmark } from "../ui/Wordmark.tsx";
import "./welcome.css";

const WORDS: Record<Language, { line: string; body: string; promise: string }> = {
  en: {
    line: "Turn an idea into an episode you can post.",
    body: "Mivo writes it, casts it, draws it, voices it, films it and cuts it — with AI models on your own OpenRouter account. You see every price before you press.",
    promise: "Local-first · no Mivo account",
  },
  fr: {
    line: "D’une idée, faites un épisode prêt à publier.",
    body: "Mivo l’écrit, en choisit la distribution, le dessine, lui donne ses voix, le filme et le monte — avec des modèles d’IA sur votre propre compte OpenRouter. Vous voyez chaque prix avant d’appuyer.",
    promise: "Tout reste chez vous · sans compte Mivo",
  },
};

export function Welcome() {
  const [version, setVersion] = useState("");
  useEffect(() => {
    mivo.appInfo().then((info) => setVersion(`v${info.version}`));
  }, []);
  const { line, body, promise } = WORDS[mivo.boot.language];

  return (
    <main className="welcome">
      <header>
        <Wordmark height={40} eyes="var(--tangerine)" />
        <h1>{line}</h1>
        <p>{body}</p>
      </header>
      <img src="tarn://sample/pier.svg" alt="" />
      <footer>
        <span>{promise}</span>
        <span className="version">{version}</span>
      </footer>
    </main>
  );
}
