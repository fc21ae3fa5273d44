import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";

/**
 * Waits for long work on a show. Where that fails and the show's folder was moved meanwhile, it says so: the work
 * itself tells a file as missing that only lies elsewhere now.
 */
export async function inPlace<Result>(store: ProjectStore, work: Promise<Result>): Promise<Result> {
  try {
    return await work;
  } catch (error) {
    throw store.isInPlace() ? error : new Error(tm("errors.folderMoved"));
  }
}
