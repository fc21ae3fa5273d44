import { Component, type ReactNode } from "react";
import { BackIcon } from "../ui/icons.ts";
import { Press } from "../ui/Press.tsx";
import { bridgeErrorText } from "../ui/wording/refusals.ts";
import { useFinish } from "./finish.ts";
import { Unfetched } from "./late.tsx";
import { openFeedback } from "./sheets.ts";
import { useWords } from "./words.ts";
import "./ScreenBoundary.css";

interface ScreenBoundaryProps {
  children: ReactNode;
  /** What the error page stands in, where it would not stand by itself. */
  within?: ((errorPage: ReactNode) => ReactNode) | undefined;
}

interface Tripped {
  failure?: { error: unknown } | undefined;
}

/** Keeps a failure to the screen that it happened in. Another `key` begins afresh. */
export class ScreenBoundary extends Component<ScreenBoundaryProps, Tripped> {
  override state: Tripped = {};

  static getDerivedStateFromError = (error: unknown): Tripped => ({ failure: { error } });

  override render(): ReactNode {
    const { children, within = (errorPage) => errorPage } = this.props;
    const { failure } = this.state;
    if (!failure) return children;
    const retry = () => this.setState({ failure: undefined });
    return within(<ErrorFallback error={failure.error} onRetry={retry} />);
  }
}

/** For an error page in place of a whole screen, whose own way out failed with it. */
export const WithWayOut = ({
  to,
  onLeave,
  children,
}: {
  to: string;
  onLeave: () => void;
  children: ReactNode;
}) => (
  <div className="wayOut">
    <Press look="quiet" onClick={() => onLeave()}>
      <BackIcon />
      {to}
    </Press>
    {children}
  </div>
);

/** In place of a screen that failed. */
function ErrorFallback({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  const t = useWords();
  const finish = useFinish();
  const isUnfetched = error instanceof Unfetched;
  async function loadAnew(): Promise<void> {
    if (await finish()) location.reload();
  }
  return (
    <section className="errorPage" role="alert">
      <h1>{t("common:boundary.title")}</h1>
      <p>{isUnfetched ? t("common:boundary.unfetched") : bridgeErrorText(error)}</p>
      <Press look="go" onClick={isUnfetched ? loadAnew : onRetry}>
        {t("common:actions.tryAgain")}
      </Press>
      <p>
        <Press look="text" onClick={() => openFeedback({ from: "error", start: "broke" })}>
          {t("show:feedback.tellUs")}
        </Press>
      </p>
    </section>
  );
}
