/** What a page may load: its index and what belongs to it, and the application's own schemes. */
import type { WebRequest } from "../types.ts";
import type { Media } from "./media.ts";
import type { Session } from "./pipe.ts";
import { ORIGIN } from "./server.ts";

export type Allow = (request: WebRequest) => boolean;

export interface RequestRules {
  /** The one document that the page may show. */
  readonly index: string;
  readonly media: Media;
  readonly session: WebRequest["session"];
  /** Null while nothing but the rules above restricts requests. */
  readonly allow: Allow | null;
}

export async function guardRequests(page: Session, rules: RequestRules): Promise<void> {
  const { index, media, session, allow } = rules;

  page.on("Fetch.requestPaused", ({ requestId, request, resourceType }) => {
    const { url, method } = request;
    const refuse = (errorReason: "Aborted" | "ConnectionRefused") =>
      page.send("Fetch.failRequest", { requestId, errorReason });
    const decide = () => {
      // An aborted document leaves the page that asked for it where it is.
      if (resourceType === "Document" && url !== index) return refuse("Aborted");
      if (media.schemes().some((scheme) => url.startsWith(scheme))) {
        return page.send("Fetch.fulfillRequest", {
          requestId,
          responseCode: 302,
          responseHeaders: [
            { name: "Location", value: media.forward(url) },
            { name: "Cache-Control", value: "no-store" },
          ],
        });
      }
      // A page that is never shown gets its work from the host itself, which is no request of Mivo's.
      const isWork = session === "other" && url.startsWith(ORIGIN);
      if (allow && !isWork && !allow({ url, method, session })) return refuse("ConnectionRefused");
      return page.send("Fetch.continueRequest", { requestId });
    };
    // The page may have gone while its request waited.
    decide().catch(() => {});
  });

  await page.send("Fetch.enable", {
    patterns: allow
      ? [{ urlPattern: "*" }]
      : [
          { resourceType: "Document" },
          ...media.schemes().map((scheme) => ({ urlPattern: `${scheme}*` })),
        ],
  });
}
