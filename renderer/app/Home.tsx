/*
 * Switches between the welcome screen and the one for making a show, with one boolean as its only
 * state.
 */
import { useEffect, useState } from "react";
import { WelcomeScreen } from "../welcome/WelcomeScreen.tsx";
import { late } from "./late.tsx";
import { NewScreen } from "./NewScreen.tsx";
import { clearNewShowRequest, newShowRequested } from "./newShow.ts";
import { useWindowTitle } from "./windowTitle.ts";
import { useWords } from "./words.ts";

const NewShowScreen = late(async () => (await import("../show/NewShowScreen.tsx")).NewShowScreen);

/** The window without a show. */
export function Home() {
  const [making, setMaking] = useState(newShowRequested);
  // The state has taken up the request by now; clearing it keeps a later mount from acting on it
  // again.
  useEffect(clearNewShowRequest, []);
  useWindowTitle();
  const t = useWords();
  // The differing keys mount NewScreen afresh on a switch. Its effect depends on the language
  // alone, so without them the new name would not be told.
  return making ? (
    <>
      <NewScreen key="new" name={t("show:new.title")} />
      <NewShowScreen onBack={() => setMaking(false)} />
    </>
  ) : (
    <>
      <NewScreen key="home" name={t("show:welcome.name")} />
      <WelcomeScreen onMake={() => setMaking(true)} />
    </>
  );
}
