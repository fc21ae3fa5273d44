import { useEffect } from "react";
import { ToastStack } from "../ui/toasts/ToastStack.tsx";
import { useStore } from "./store.tsx";
import { Welcome } from "./Welcome.tsx";
import { useWords } from "./words.ts";
import "./Root.css";

export function Root() {
  const { info, project } = useStore();
  const t = useWords();
  const title = info.standIn ? t("common:standIn.title") : "Mivo";
  useEffect(() => {
    document.title = title;
  }, [title]);

  return (
    <div className="root">
      {info.standIn && <p className="root-standIn">{t("common:standIn.line")}</p>}
      {project ? (
        <main data-show-shell>
          <header>{project.file.channel.name}</header>
        </main>
      ) : (
        <Welcome />
      )}
      <ToastStack />
    </div>
  );
}
