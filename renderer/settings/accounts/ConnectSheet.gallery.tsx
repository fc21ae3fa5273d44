/*
 * Draws the connect sheet over a page whose one press needs the account. The sheet opens with the
 * page and again by that press, and "Written" appears once the sheet lets the press go on.
 */
import { useEffect, useState } from "react";
import type { Catalog } from "../../../shared/catalog/types.ts";
import { SheetHost } from "../../app/SheetHost.tsx";
import { openConnectSheet } from "../../app/sheets.ts";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { catalog } from "../../takes/takes.fixture.ts";
import { Press } from "../../ui/Press.tsx";
import { ToastStack } from "../../ui/toasts/ToastStack.tsx";
import { accountDesk } from "./accounts.fixture.ts";

/** A press that needs the account. */
function Write() {
  const [written, setWritten] = useState(false);
  const ask = () => openConnectSheet(() => setWritten(true));
  // Runs once, when the page is first drawn; later openings come from the press.
  useEffect(ask, []);
  return (
    <main style={{ padding: 80 }}>
      <Press look="go" onClick={ask}>
        Write it
      </Press>
      <output>{written && "Written"}</output>
      <SheetHost />
      <ToastStack />
    </main>
  );
}

const sheet = (catalog: Catalog | null) => () => (
  <Desk boot={{ catalog }} answers={accountDesk()}>
    <Write />
  </Desk>
);

/**
 * Without a catalog the sheet has no prices to work from.
 */
export default drawings(import.meta.url, { priced: sheet(catalog), unpriced: sheet(null) });
