import { Progress } from "../../ui/Progress.tsx";
import "./ProgressBar.css";

/** A job whose end is known, with what is being done. */
export function ProgressBar({ words, done }: { words: string; done: number }) {
  return (
    <div className="progressBar" role="status">
      <p>{words}</p>
      <Progress aria-label={words} value={Math.round(done * 100)} max={100} />
    </div>
  );
}
