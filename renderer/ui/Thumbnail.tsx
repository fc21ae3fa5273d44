/*
 * Shows a picture file through its project address, and hands a clip to Poster, which keeps its
 * own record of failures. A picture without an address, or one that failed to load, becomes an
 * empty span.
 */
import { isVideoFile, projectMediaUrl } from "../../shared/mediaAddress.ts";
import { joinClasses } from "./classes.ts";
import { useFailedFile } from "./failedFile.ts";
import { type MediaProps, Poster } from "./Poster.tsx";
import "./Thumbnail.css";

/** A picture of the open folder as it is, or the poster of a clip. */
export function Thumbnail({ path, className, style }: MediaProps) {
  const [failed, setFailed] = useFailedFile();
  // This return must stay below the hook, or the order of hooks would change when the path goes
  // from a picture to a clip.
  if (isVideoFile(path)) return <Poster path={path} className={className} style={style} />;
  const address = path === failed ? undefined : projectMediaUrl(path);
  // Shared by the image and the empty span, so both take the caller's class and style.
  const look = { className: joinClasses("thumbnail", className), style };
  if (!address) return <span {...look} aria-hidden />;
  return (
    <img
      {...look}
      src={address}
      alt=""
      loading="lazy"
      draggable={false}
      onError={() => setFailed(path)}
    />
  );
}
