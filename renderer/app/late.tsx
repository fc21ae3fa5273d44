import { type ComponentType, lazy, useState } from "react";

/**
 * Components whose scripts the first frame does without. They are fetched right after it, so that no press waits for
 * one; where one has to, React keeps what is on the screen until the script is there.
 */

let tell: () => void;
/** There once the first frame is drawn. */
export const firstFrame = new Promise<void>((resolve) => {
  tell = resolve;
});
export const tellFirstFrame = (): void => tell();

/** A script could not be fetched: the page that asked for it never gets it, only another one may. */
export class Unfetched extends Error {
  override readonly name = "Unfetched";
}

export function late<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let loaded: ComponentType<Props> | undefined;
  let loading: Promise<ComponentType<Props>> | undefined;

  /** Ahead of the first frame, where that shows it. */
  function fetch(): Promise<ComponentType<Props>> {
    loading ??= load().then(
      (component) => {
        loaded = component;
        return component;
      },
      (error) => {
        loading = undefined;
        throw new Unfetched("A part of the window could not be loaded.", { cause: error });
      },
    );
    return loading;
  }
  firstFrame.then(fetch).catch(() => {
    // It is tried again where the component is drawn.
  });

  const Awaited: ComponentType<Props> = lazy(async () => ({ default: await fetch() }));
  // biome-ignore lint/correctness/noComponentHookFactories: a module calls this once for each of its components.
  function Late(props: Props) {
    const [Component] = useState(() => loaded ?? Awaited);
    return <Component {...props} />;
  }
  return Object.assign(Late, { fetch });
}
