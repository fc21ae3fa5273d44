import { useEffect, useState } from "react";
import { WelcomeScreen } from "../welcome/WelcomeScreen.tsx";
import { late } from "./late.tsx";
import { clearNewShowRequest, newShowRequested } from "./newShow.ts";
import { useWindowTitle } from "./windowTitle.ts";

const NewShowScreen = late(async () => (await import("../show/NewShowScreen.tsx")).NewShowScreen);

/** The window without a show. */
export function Home() {
  const [making, setMaking] = useState(newShowRequested);
  useEffect(clearNewShowRequest, []);
  useWindowTitle();
  return making ? (
    <NewShowScreen onBack={() => setMaking(false)} />
  ) : (
    <WelcomeScreen onMake={() => setMaking(true)} />
  );
}
