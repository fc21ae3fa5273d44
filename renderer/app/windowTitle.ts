import { useEffect } from "react";
import { useStore } from "./store.tsx";
import { useWords } from "./words.ts";

const NAME = "Mivo";

/** The title of the window, which ends with the application's name, for as long as a screen shows. */
export function useWindowTitle(title = NAME): void {
  const { standIn } = useStore().info;
  const t = useWords();
  const name = standIn ? t("common:standIn.title") : NAME;
  useEffect(() => {
    document.title = title.endsWith(NAME) ? title.slice(0, -NAME.length) + name : title;
    return () => {
      document.title = name;
    };
  }, [title, name]);
}
