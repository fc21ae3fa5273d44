/*
 * Sets the toast stack among things that a toast could cover, and raises toasts of each tone. The
 * presses in a room raise them through the same store that the stack reads, while the tones
 * drawing raises four by itself as it opens. ToastStack.test.ts opens two of the drawings by their
 * keys and finds the presses by their labels, so both are part of what the tests rely on.
 */
import { useEffect } from "react";
import { fakeBridge } from "../../app/bridge.fixture.ts";
import { openSheet, useSheet } from "../../app/sheets.ts";
import { useStore } from "../../app/store.tsx";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { Dialog } from "../Dialog.tsx";
import { MenuItem } from "../MenuItem.tsx";
import { MenuPress } from "../MenuPress.tsx";
import { Press } from "../Press.tsx";
import { ToastStack } from "./ToastStack.tsx";

function Room() {
  const { toast, toasts } = useStore();
  const sheet = useSheet();
  // Has the shape that hideAccountWords takes for a provider's answer: a name, three digits, a
  // colon.
  const quoted = "OpenRouter 502: upstream of account 17 failed";
  return (
    <main style={{ padding: 80 }}>
      <Press onClick={() => toast("Episode 3 is written.", "ok")}>Write</Press>
      <Press onClick={() => toast(quoted, "error")}>Fail</Press>
      <Press onClick={() => openSheet({ kind: "settings" })}>Settings</Press>
      <MenuPress
        menu="Takes"
        style={{ position: "fixed", right: 24, top: 8 }}
        items={(close) => <MenuItem onSelect={close}>Take 1</MenuItem>}
      >
        Takes
      </MenuPress>
      {toasts.length > 0 && (
        <Press look="go" style={{ position: "fixed", right: 24, bottom: 24 }}>
          Draw the board
        </Press>
      )}
      {sheet && (
        <Dialog label={sheet.kind} onCancel={() => openSheet(null)}>
          <div>{sheet.kind}</div>
          <footer>
            <Press onClick={() => toast(quoted, "error")}>Fail here</Press>
          </footer>
        </Dialog>
      )}
      <ToastStack />
    </main>
  );
}

function Tones() {
  const { toast } = useStore();
  useEffect(() => {
    toast("Episode 3 is written.", "ok");
    toast("The show changed while the sheet was open: look at it again.", "caution");
    toast("The macOS keychain is unavailable: keys cannot be saved.", "error");
    // The one toast of the four that brings an action; the error above gets the stack's own press
    // for feedback.
    toast("Mivo answered your note.", "info", { label: "Read it", run() {} });
  }, [toast]);
  return <ToastStack />;
}

export default drawings(import.meta.url, {
  tones: () => (
    <Desk>
      <Tones />
    </Desk>
  ),
  room: () => (
    <Desk>
      <Room />
    </Desk>
  ),
  // Differs from the room in hideAccount alone: the rest of the fake bridge's boot info is kept.
  hidden: () => (
    <Desk boot={{ info: { ...fakeBridge().mivo.boot.info, hideAccount: true } }}>
      <Room />
    </Desk>
  ),
});
