import { type ReactNode, useState } from "react";
import type { BootSnapshot } from "../../shared/bridge.ts";
import { type Answers, fakeBridge } from "../app/bridge.fixture.ts";
import { adoptBootProject } from "../app/folder.ts";
import { StoreProvider } from "../app/store.tsx";

/** For drawings that ask main or read the store. Tests reach the fake as `desk`, in the page. */
export function Desk({
  boot,
  answers,
  children,
}: {
  boot?: Partial<BootSnapshot>;
  answers?: Partial<Answers>;
  children: ReactNode;
}) {
  const [snapshot] = useState(() => {
    const desk = fakeBridge(boot, answers);
    Object.assign(globalThis, { desk, mivo: desk.mivo });
    adoptBootProject(desk.mivo.boot);
    return desk.mivo.boot;
  });
  return <StoreProvider boot={snapshot}>{children}</StoreProvider>;
}
