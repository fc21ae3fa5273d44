/** A window's size, place and state on the screen, asked and changed by the session of its page. */
import type { Session } from "./pipe.ts";
import type { Protocol } from "./protocol.ts";

type Bounds = Protocol.Browser.Bounds;

export async function boundsOf(session: Session): Promise<Bounds> {
  const { bounds } = await session.send("Browser.getWindowForTarget");
  return bounds;
}

export async function setBounds(session: Session, bounds: Bounds): Promise<void> {
  const { windowId } = await session.send("Browser.getWindowForTarget");
  await session.send("Browser.setWindowBounds", { windowId, bounds });
}
