import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { adoptBootProject } from "./folder.ts";
import { Root } from "./Root.tsx";
import { StoreProvider } from "./store.tsx";
import { applyWindowLanguage } from "./words.ts";

const { boot } = mivo;

applyWindowLanguage(boot.language).then(() => {
  adoptBootProject(boot);
  const page = Object.assign(document.createElement("div"), { id: "root" });
  const root = createRoot(document.body.appendChild(page));
  // At once, or the first frame would be drawn before there is anything in it.
  flushSync(() =>
    root.render(
      <StoreProvider boot={boot}>
        <Root />
      </StoreProvider>,
    ),
  );
});
