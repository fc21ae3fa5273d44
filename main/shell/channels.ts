import type { Bridge } from "./types.ts";

/** Who in main answers which channel, whatever line the page asks by. */
export interface Channels extends Bridge {
  /** Fails where nothing answers. */
  call(channel: string, args: readonly unknown[]): unknown;
  /** The answer to a synchronous read; none where nothing gives one. */
  read(channel: string): unknown;
}

export function createChannels(): Channels {
  const answers = new Map<string, (...args: unknown[]) => unknown>();
  const snapshots = new Map<string, () => unknown>();
  return {
    handle: (channel, answer) => void answers.set(channel, answer),
    answerSync: (channel, answer) => void snapshots.set(channel, answer),
    call(channel, args) {
      const answer = answers.get(channel);
      if (!answer) throw new Error(`Nothing answers ${channel}`);
      return answer(...args);
    },
    read: (channel) => snapshots.get(channel)?.(),
  };
}
