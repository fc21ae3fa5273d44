import { useEffect, useRef } from "react";
import type { ImportedFile } from "../../../shared/crews/ownAsks.ts";
import { type Translate, useWords } from "../../app/words.ts";
import "./ImportReport.css";

function outcomeWords(t: Translate, file: ImportedFile): string {
  switch (file.outcome) {
    case "added":
      return t("show:yourCrews.added", { name: file.name });
    case "already":
      return t("show:yourCrews.already", { name: file.name });
    case "refused":
      return file.message;
  }
}

/** What became of each file that was picked, in the order in which main tells them. */
export function ImportReport({ files }: { files: readonly ImportedFile[] }) {
  const t = useWords();
  const list = useRef<HTMLUListElement>(null);
  // The list of crews may have been scrolled.
  useEffect(() => {
    if (files.length > 0) list.current?.scrollIntoView({ block: "nearest" });
  }, [files]);
  return (
    <div role="status">
      <ul ref={list} className="importReport">
        {files.map((file, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two files of one name may have been picked.
          <li key={place} className={`importReport-${file.outcome}`}>
            <b>{file.file}</b> {outcomeWords(t, file)}
          </li>
        ))}
      </ul>
    </div>
  );
}
