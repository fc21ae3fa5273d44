/*
 * Draws a file as a lazily loaded still, or as an icon where there is none to show. The path
 * settles which: a sound file is not asked for a thumbnail, and a path whose image failed to load
 * is put aside for the icon. The caller's class and style reach either outcome, while fit reaches
 * the image alone and gives way to an objectFit in style.
 */
import type { CSSProperties } from "react";
import { isAudioFile, isVideoFile, thumbUrl } from "../../shared/mediaAddress.ts";
import { joinClasses } from "./classes.ts";
import { useFailedFile } from "./failedFile.ts";
import { FilmIcon, PictureIcon, SoundIcon } from "./icons.ts";
import "./Poster.css";

export interface MediaProps {
  /** Within the folder. */
  path?: string | undefined;
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

/** A file of the open folder as a still picture. */
export function Poster({
  path,
  className,
  style,
  fit = "cover",
}: MediaProps & { fit?: CSSProperties["objectFit"] }) {
  const [failed, setFailed] = useFailedFile();
  // The failure is kept as a path and not as a flag, so another path gets its own try.
  const address = isAudioFile(path) || path === failed ? undefined : thumbUrl(path);
  if (!address) {
    const Icon = isVideoFile(path) ? FilmIcon : PictureIcon;
    return (
      <span
        className={joinClasses("poster", "poster-none", className)}
        style={style}
        aria-hidden
        data-poster="none"
      >
        {isAudioFile(path) ? <SoundIcon className="poster-sound" /> : <Icon />}
      </span>
    );
  }
  return (
    <img
      className={joinClasses("poster", className)}
      style={{ objectFit: fit, ...style }}
      src={address}
      alt=""
      loading="lazy"
      decoding="async"
      draggable={false}
      onError={() => setFailed(path)}
      data-poster=""
    />
  );
}
