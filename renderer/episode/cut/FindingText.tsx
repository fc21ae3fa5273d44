import type { MouseEvent } from "react";
import { flushSync } from "react-dom";
import { Press } from "../../ui/Press.tsx";

/** What was found in a shot. Its name leads there, and stays under the pointer while the inspector changes above it. */
export function FindingText({
  text: [before, shot, after],
  more,
  onGo,
}: {
  text: readonly [before: string, shot: string, after: string];
  /** Found beside it. */
  more?: string | undefined;
  onGo(): void;
}) {
  function go({ currentTarget: link }: MouseEvent): void {
    const { top } = link.getBoundingClientRect();
    flushSync(onGo);
    link.closest("aside")?.scrollBy(0, link.getBoundingClientRect().top - top);
  }
  return (
    <p>
      {before}
      <Press look="text" onClick={go}>
        {shot}
      </Press>
      {after}
      {more && ` · ${more}`}
    </p>
  );
}
