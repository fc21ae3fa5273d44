import type { ProviderId, Take } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import type { ShowHandlerDeps } from "../handlers/deps.ts";
import type { Media } from "../providers/contracts.ts";
import type { Quote } from "../runner/admission.ts";
import type { CeilingAsk } from "../runner/ceilings.ts";
import type { ProjectStore } from "../store/store.ts";

/** What the desk asks of the writer and of its money. */
export interface Writer {
  /** What the show's handlers need of it. */
  forShows: Pick<ShowHandlerDeps, "quote" | "quoteWriting" | "modelLabel" | "run" | "landKept">;

  /** What a take would cost now, and what holds it back. Waits for nothing. */
  quote(request: TakeRequest): Quote;
  /** What the desk committed on a provider since its balance was read. */
  holdsOn(provider: ProviderId, since: string): number;
  /** Fails, in the creator's words, when an episode would pass its ceiling. */
  episodeCeiling(asks: readonly CeilingAsk[]): void;
  /** Whether the show's designs have to be checked before this picture is drawn. */
  waitsForCheck(request: TakeRequest): boolean;

  /** Told every take record that the runner writes. */
  emit(take: Take, root: string): void;
  audioOf(root: string, path: string): Promise<Media>;

  /* When a folder was opened to write */
  settleOrphans(store: ProjectStore): void;
  settleOrphanDrafts(store: ProjectStore): void;

  /* When balances are read again */
  /** The window has the focus again. */
  cameBack(): void;
  wentAway(): void;
  /** The creator opened OpenRouter's credits page. */
  creditOpened(): void;
  /** OpenRouter's balance was read by somebody else just now. */
  balanceRead(): void;
  /** That reading refused a take, a batch or a run. */
  readingRefused(readAt: string): void;
}
