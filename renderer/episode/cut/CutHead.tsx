import { useToast } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { CautionIcon } from "../../ui/icons.ts";
import { Press } from "../../ui/Press.tsx";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { type HeardOtherwise, heardOtherwise } from "../rules/heardOtherwise.ts";
import { isFilmed } from "../rules/steps.ts";
import { openFindings } from "../rules/watch.ts";
import type { EpisodeData } from "../state/data.ts";
import type { RenderState } from "../state/render.ts";
import { StepHead } from "../ui/StepHead.tsx";
import type { NextEpisode } from "./nextEpisode.ts";
import "./CutHead.css";

type NextStep = "film" | "render" | "export" | "open" | "write" | "done";

/** Above the cut: the press that brings the episode on, and what keeps it from that. */
export function CutHead({
  data,
  cut,
  isExported,
  next,
  onFilm,
  onLine,
  onExport,
  onOpenEpisode,
}: {
  data: EpisodeData;
  cut: RenderState;
  /** The movie as it is now. */
  isExported: boolean;
  next: NextEpisode;
  onFilm(): void;
  /** To where a line is made anew. */
  onLine(line: HeardOtherwise): void;
  onExport(): void;
  onOpenEpisode(productionId: string): void;
}) {
  const { production, work, writable } = data;
  const t = useWords();
  const toast = useToast();
  const hasMovie = cut.path !== undefined;
  const lines = writable ? heardOtherwise(data) : [];
  const findings = writable ? openFindings(production) : 0;

  function nextStep(): NextStep | undefined {
    if (!isFilmed(work?.film ?? [])) return "film";
    if (!cut.known) return undefined;
    if (!hasMovie || !cut.current || cut.running) return "render";
    if (!isExported) return "export";
    if (next.production) return "open";
    return next.isToWrite ? "write" : "done";
  }
  const step = nextStep();

  const isToExport = step === "export";
  function movieWords(): string {
    if (isToExport) return t("episode:cut.export");
    if (cut.running) return t("episode:cut.rendering");
    return t(hasMovie ? "episode:cut.renderAgain" : "episode:cut.render");
  }

  const writes = writable && next.isToWrite && (step === "export" || step === "write");
  const isBehind = writable && step === "render" && hasMovie && !cut.running;
  return (
    <StepHead
      sentence={
        lines.length > 0 ? (
          <LinesHeardOtherwise lines={lines} onLine={onLine} />
        ) : (
          t("episode:cut.sentence")
        )
      }
      note={
        findings > 0 ? (
          <span className="cutHead-findings">
            <CautionIcon />
            {t("episode:cut.findingsOpen", { count: findings })}
          </span>
        ) : isBehind ? (
          t("episode:cut.behind")
        ) : (
          writes && next.why
        )
      }
    >
      {hasMovie && !isToExport && <Press onClick={onExport}>{t("episode:cut.export")}</Press>}
      {writes && (
        <PricedButton
          go={step === "write"}
          upTo
          usd={next.usd}
          busy={next.isWriting}
          onPress={next.write}
        >
          {t(next.isWriting ? "episode:cut.writing" : "episode:cut.writeNext", { n: next.n })}
        </PricedButton>
      )}
      {step === "film" && (
        <PricedButton go free onPress={onFilm}>
          {t("episode:cut.toFilm")}
        </PricedButton>
      )}
      {/* One press for both: the keyboard stays on it. */}
      {(isToExport || (step === "render" && writable)) && (
        <PricedButton
          go
          free
          disabled={!isToExport && findings > 0}
          busy={cut.running}
          onPress={isToExport ? onExport : () => cut.start((words) => toast(words, "error"))}
        >
          {movieWords()}
        </PricedButton>
      )}
      {step === "open" && next.production && (
        <PricedButton go free onPress={() => next.production && onOpenEpisode(next.production.id)}>
          {t("episode:cut.openNext", { n: next.n })}
        </PricedButton>
      )}
    </StepHead>
  );
}

function LinesHeardOtherwise({
  lines,
  onLine,
}: {
  lines: readonly HeardOtherwise[];
  onLine(line: HeardOtherwise): void;
}) {
  const t = useWords();
  const [first] = lines;
  const count = lines.length;
  return (
    <span className="cutHead-lines">
      {t("episode:cut.heardOtherwise", { count })}{" "}
      <Press look="text" onClick={() => first && onLine(first)}>
        {t("episode:cut.toHeardOtherwise", { count })}
      </Press>
    </span>
  );
}
