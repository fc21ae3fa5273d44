import { Press } from "../ui/Press.tsx";
import { useLeaveFolder } from "./leaveFolder.ts";
import { requestNewShow } from "./newShow.ts";
import { useWords } from "./words.ts";

/** On a sample's page: closes it, and opens New show. */
export function MakeOwnButton() {
  const { leave, busy } = useLeaveFolder();
  const t = useWords();
  return (
    <Press small busy={busy} onClick={() => leave(requestNewShow)}>
      {t("show:page.makeOwn")}
    </Press>
  );
}
