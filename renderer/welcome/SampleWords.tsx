import type { SampleShow } from "../../shared/show/sampleShow.ts";
import { useWords } from "../app/words.ts";
import { joinWithDots, tidyDots } from "../ui/dots.ts";
import { formatUsd } from "../ui/money.ts";
import { Press } from "../ui/Press.tsx";
import { WithAmount } from "../ui/WithAmount.tsx";

export interface SampleProps {
  sample: SampleShow;
  /** A folder is being opened. */
  busy: boolean;
  onPlay: () => void;
  onOpen: () => void;
}

/** What a sample is, what it cost where a model was paid for it, and the way to its own page. */
export function SampleWords({ sample, busy, onOpen }: Omit<SampleProps, "onPlay">) {
  const t = useWords();
  const { title, format, episodes, totalUsd } = sample;
  const count = episodes.length;
  const amount = formatUsd(totalUsd);
  return (
    <div className="sample-words">
      <h3>{title}</h3>
      <p>{joinWithDots([t(`show:format.${format}.name`), t(`show:format.${format}.ratio`)])}</p>
      <p>{tidyDots(t("show:welcome.sample.cast", { count }))}</p>
      {totalUsd > 0 && (
        <p>
          <WithAmount text={t("show:welcome.sample.cost", { count, amount })} amount={amount} />
        </p>
      )}
      <Press waiting={busy} onClick={onOpen}>
        {t("show:welcome.see")}
      </Press>
    </div>
  );
}
