import { thumbUrl } from "../../shared/mediaAddress.ts";
import { useFailedFile } from "../ui/failedFile.ts";
import "./KeyArtBackdrop.css";

/** The show's look, far out of focus behind the head of its page. */
export function KeyArtBackdrop({ path }: { path: string }) {
  const [failed, setFailed] = useFailedFile();
  if (path === failed) return null;
  return (
    <div className="keyArtBackdrop" aria-hidden>
      <img src={thumbUrl(path)} alt="" draggable={false} onError={() => setFailed(path)} />
    </div>
  );
}
