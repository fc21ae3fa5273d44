/** The application's own addresses: the window's page, and the media. */
import { protocol } from "electron";
import { MEDIA_POLICY } from "../contentPolicy.ts";
import { type AnswerPage, pageAnswers } from "../pageFiles.ts";
import type { MediaScheme } from "../types.ts";

export const OWN_SCHEME = "mivo";
const ORIGIN = `${OWN_SCHEME}://desk`;
const OPEN_TO_PAGE = { standard: true, secure: true, supportFetchAPI: true };
/** The window's index. */
export const INDEX = `${ORIGIN}/`;

export interface Schemes extends MediaScheme {
  /** From here on the window's index is this page. */
  servePage(page: string): void;
}

export function createSchemes(): Schemes {
  const media: string[] = [];
  let answerPage: AnswerPage | null = null;

  return {
    registerScheme(scheme) {
      media.push(`${scheme}:`);
      // Electron hears this once, so the page's scheme goes along.
      protocol.registerSchemesAsPrivileged([
        { scheme: OWN_SCHEME, privileges: OPEN_TO_PAGE },
        { scheme, privileges: { ...OPEN_TO_PAGE, stream: true, corsEnabled: true } },
      ]);
    },

    handleScheme(scheme, answer) {
      protocol.handle(scheme, async (request) => {
        const given = await answer(request);
        given.headers.set("Content-Security-Policy", MEDIA_POLICY);
        // To the page's `fetch` this is another site.
        given.headers.set("Access-Control-Allow-Origin", ORIGIN);
        return given;
      });
    },

    servePage(page) {
      const isServed = answerPage !== null;
      answerPage = pageAnswers(page, media);
      if (isServed) return;
      protocol.handle(OWN_SCHEME, async ({ url, headers }) => {
        const { host, pathname, search } = new URL(url);
        if (`${OWN_SCHEME}://${host}` !== ORIGIN || !answerPage) {
          return new Response(null, { status: 404 });
        }
        return answerPage(pathname.slice(1) + search, headers.get("Accept") ?? "*/*");
      });
    },
  };
}
