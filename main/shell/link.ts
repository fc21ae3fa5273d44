/** One window's line to the page in it: the page's calls, and the events sent to it. */
import { type Call, createNewsEncoder, decode, type News } from "../../shared/wire.ts";

/** The way to one page, which ends with the page. */
export interface PageEnd {
  post(message: Uint8Array): void;
  close(): void;
  /** Given once. */
  listen(hear: (message: Uint8Array) => void, closed: () => void): void;
}

export interface Link {
  /** Takes the page that has just loaded; an earlier one's line ends. */
  connect(page: PageEnd): void;
  /** Ends the page's line: what is sent from here on waits for the next page. */
  disconnect(): void;
  send(channel: string, payload: unknown): void;
}

type Answer = (channel: string, args: readonly unknown[]) => unknown;

export function createLink(answer: Answer): Link {
  let current: PageEnd | null = null;
  /** Of the page that is there, or else of the next one. */
  let encode = createNewsEncoder();
  /** What the next page is told first. */
  let waiting: Uint8Array[] = [];

  async function take(page: PageEnd, [id, channel, args]: Call): Promise<void> {
    // An earlier page waits for nothing more.
    const tell = (news: News): void => {
      if (page === current) page.post(encode(news));
    };
    try {
      tell(["answer", id, await answer(channel, args)]);
    } catch (error) {
      tell(["refusal", id, error instanceof Error ? error.message : String(error)]);
    }
  }

  function disconnect(): void {
    const page = current;
    if (!page) return;
    current = null;
    encode = createNewsEncoder();
    page.close();
  }

  return {
    disconnect,

    connect(page) {
      disconnect();
      current = page;
      page.listen(
        (message) => {
          const call = readCall(message);
          if (call) void take(page, call);
          else page.close();
        },
        () => {
          if (current === page) disconnect();
        },
      );
      for (const news of waiting) page.post(news);
      waiting = [];
    },

    send(channel, payload) {
      const news = encode(["event", channel, payload]);
      if (current) current.post(news);
      else waiting.push(news);
    },
  };
}

function readCall(bytes: Uint8Array): Call | null {
  let value: unknown;
  try {
    value = decode(bytes);
  } catch {
    return null;
  }
  if (!Array.isArray(value) || value.length !== 3) return null;
  const [id, channel, args] = value;
  const isCall = Number.isInteger(id) && typeof channel === "string" && Array.isArray(args);
  return isCall ? [id, channel, args] : null;
}
