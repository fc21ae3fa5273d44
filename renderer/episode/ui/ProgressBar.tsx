import { Progress } from "../../ui/Progress.tsx";
import type { RenderState } from "../state/render.ts";
import "./ProgressBar.css";

/** A job whose end is known, with what is being done. */
export function ProgressBar({ words, done }: { words: string; done: RenderState["done"] }) {
  return (
    <div className="progressBar" role="status">
      <p>{words}</p>
      <Progress aria-label={words} value={Math.round(100 * done.use())} max={100} />
    </div>
  );
}
