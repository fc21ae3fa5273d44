import { useEffect, useState } from "react";
import type { Rate } from "../../../shared/videoTiming.ts";

/** A medium's frame rate; nothing until it is known, and where it can't be read. */
export function useMediaRate(path: string | undefined, version?: number): Rate | undefined {
  const [read, setRead] = useState<{ of: string; rate: Rate | undefined }>();
  const medium = `${path}?${version}`;
  useEffect(() => {
    if (path === undefined) return;
    let isOther = false;
    mivo.mediaTiming(path).then(
      (timing) => {
        if (!isOther) setRead({ of: medium, rate: timing?.rate ?? undefined });
      },
      () => {},
    );
    return () => {
      isOther = true;
    };
  }, [path, medium]);
  return read?.of === medium ? read.rate : undefined;
}
