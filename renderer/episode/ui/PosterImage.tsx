import { projectMediaUrl } from "../../../shared/mediaAddress.ts";
import { useFailedFile } from "../../ui/failedFile.ts";
import { Poster } from "../../ui/Poster.tsx";
import "./PosterImage.css";

/** A picture of the open folder as it is; its small copy where it can't be loaded. */
export function PosterImage({
  path,
  label = "",
  onGone,
}: {
  path: string | undefined;
  /** Where nothing beside it says what it shows. */
  label?: string;
  /** Told of a picture that can't be loaded. */
  onGone?: (path: string) => void;
}) {
  const [failed, setFailed] = useFailedFile();
  if (!path || path === failed) return <Poster path={path} />;
  return (
    <img
      className="posterImage"
      src={projectMediaUrl(path)}
      alt={label}
      decoding="async"
      draggable={false}
      onError={() => {
        setFailed(path);
        onGone?.(path);
      }}
    />
  );
}
