import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { Root } from "./Root.tsx";
import { applyWindowLanguage } from "./words.ts";

applyWindowLanguage(mivo.boot.language).then(() => {
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  // At once, or the first frame would be drawn before there is anything in it.
  flushSync(() => root.render(<Root />));
});
