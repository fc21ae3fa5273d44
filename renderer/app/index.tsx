import { createRoot } from "react-dom/client";
import { Welcome } from "./Welcome.tsx";

document.documentElement.lang = mivo.boot.language;
createRoot(document.body.appendChild(document.createElement("div"))).render(<Welcome />);
