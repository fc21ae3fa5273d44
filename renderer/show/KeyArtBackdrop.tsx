import { useState } from "react";
import { thumbUrl } from "../../shared/mediaAddress.ts";
import "./KeyArtBackdrop.css";

/** The show's look, far out of focus behind the head of its page. */
export function KeyArtBackdrop({ path }: { path: string }) {
  const [failed, setFailed] = useState<string>();
  if (path === failed) return null;
  return (
    <div className="keyArtBackdrop" aria-hidden>
      <img src={thumbUrl(path)} alt="" draggable={false} onError={() => setFailed(path)} />
    </div>
  );
}
