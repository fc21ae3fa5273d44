/** Puts a panel's frame somewhere it can be seen: over a page, or in a small window of its own. */
import type { Page, Pages, PanelOptions as WindowOptions } from "../page.ts";
import type { Session } from "../pipe.ts";
import { type Drawing, type FrameSetUp, frameProgram, type PanelEvent } from "./frameProgram.ts";
import { FRAME_SET_UP } from "./frameSetUp.ts";
import { overlayProgram } from "./overlayProgram.ts";

/** The panels' own world in a page: its scripts and their binding are unknown to the page's own. */
const WORLD = "mivo-panel";
const TELL = "tellMivoPanel";

export interface Place {
  draw(drawing: Drawing): Promise<void>;
  leave(): Promise<void>;
}

export interface Listener {
  hear(event: PanelEvent): void;
  /** The frame went with its page: reloaded, crashed, or its element removed by a script. */
  lost(): void;
  /** The window that the panel had to itself was closed. */
  closed(): void;
}

export async function placeOver(page: Page, listener: Listener): Promise<Place> {
  const { session } = page;
  const { frameTree } = await session.send("Page.getFrameTree");
  const world = await worldOf(session, frameTree.frame.id);
  const overlay = await evaluate(session, world, `(${overlayProgram})(globalThis)`);
  async function remove(): Promise<void> {
    // Where its page has closed or loaded anew, the element went along.
    await call(session, overlay, "function () { this.remove() }").catch(() => {});
  }
  try {
    const frame = await call(session, overlay, "function () { return this.frame }");
    const { node } = await session.send("DOM.describeNode", { objectId: frame });
    if (!node.frameId) throw new Error("The panel has no frame.");
    const setUp = { ...FRAME_SET_UP, alone: false };
    const place = await startFrame(session, node.frameId, setUp, listener);
    return {
      draw: place.draw,
      async leave() {
        place.stop();
        await remove();
      },
    };
  } catch (error) {
    await remove();
    throw error;
  }
}

export async function placeAlone(
  pages: Pages,
  options: WindowOptions,
  listener: Listener,
): Promise<Place> {
  const panel = await pages.openPanel(options);
  const { session } = panel;
  panel.onClosed(listener.closed);
  try {
    await Promise.all([session.send("Page.enable"), session.send("Runtime.enable")]);
    const { frameTree } = await session.send("Page.getFrameTree");
    const setUp = { ...FRAME_SET_UP, alone: true };
    const place = await startFrame(session, frameTree.frame.id, setUp, listener);
    return {
      async draw(drawing) {
        await place.draw(drawing);
        // A page that died meanwhile may have taken the keyboard back to its own window.
        if (drawing.focus !== null) await session.send("Page.bringToFront");
      },
      async leave() {
        place.stop();
        panel.close();
      },
    };
  } catch (error) {
    panel.close();
    throw error;
  }
}

async function startFrame(
  session: Session,
  frameId: string,
  setUp: FrameSetUp,
  listener: Listener,
): Promise<{ draw: Place["draw"]; stop(): void }> {
  await session.send("Runtime.addBinding", { name: TELL, executionContextName: WORLD });
  const context = await worldOf(session, frameId);
  const stops = [
    session.on("Runtime.bindingCalled", ({ name, payload, executionContextId }) => {
      // Only the program above knows the binding, so the text is its own event.
      if (name === TELL && executionContextId === context) listener.hear(JSON.parse(payload));
    }),
    session.on("Runtime.executionContextDestroyed", ({ executionContextId }) => {
      if (executionContextId === context) lost();
    }),
    session.on("Runtime.executionContextsCleared", lost),
    session.on("Inspector.targetCrashed", lost),
  ];
  function stop(): void {
    for (const stopListening of stops) stopListening();
  }
  function lost(): void {
    stop();
    listener.lost();
  }
  const frame = await evaluate(
    session,
    context,
    `(${frameProgram})(globalThis, ${JSON.stringify(setUp)}, (event) => ${TELL}(JSON.stringify(event)))`,
  );
  return {
    async draw(drawing) {
      await call(session, frame, "function (drawing) { this.draw(drawing) }", drawing);
    },
    stop,
  };
}

async function worldOf(session: Session, frameId: string): Promise<number> {
  const { executionContextId } = await session.send("Page.createIsolatedWorld", {
    frameId,
    worldName: WORLD,
  });
  return executionContextId;
}

async function evaluate(session: Session, contextId: number, expression: string): Promise<string> {
  return objectOf(
    await session.send("Runtime.evaluate", { contextId, expression, awaitPromise: true }),
  );
}

async function call(
  session: Session,
  objectId: string,
  functionDeclaration: string,
  argument?: unknown,
): Promise<string> {
  return objectOf(
    await session.send("Runtime.callFunctionOn", {
      objectId,
      functionDeclaration,
      arguments: [{ value: argument }],
    }),
  );
}

/** The id of the object that came back, or "" for any other value. */
function objectOf(answer: {
  readonly result: { readonly objectId?: string };
  readonly exceptionDetails?: {
    readonly text: string;
    readonly exception?: { description?: string };
  };
}): string {
  const failure = answer.exceptionDetails;
  if (failure) throw new Error(failure.exception?.description ?? failure.text);
  return answer.result.objectId ?? "";
}
