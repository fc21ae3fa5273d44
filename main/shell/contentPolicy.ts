/** What a document of the application may load and run. */

/** For the window's page; `development` is the host of the server that builds it, if any. */
export function contentPolicy(schemes: readonly string[], development: string | null): string {
  const media = schemes.join(" ");
  // The development server puts a script and styles into the page, and talks to it by a socket.
  const inline = development ? " 'unsafe-inline'" : "";
  const socket = development ? ` ws://${development}` : "";
  return [
    "default-src 'none'",
    `script-src 'self'${inline}`,
    `style-src 'self'${inline}`,
    "style-src-attr 'unsafe-inline'",
    "font-src 'self' data:",
    `img-src 'self' data: blob: ${media}`,
    `media-src 'self' blob: ${media}`,
    `connect-src 'self' ${media}${socket}`,
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ].join("; ");
}

/** For the files that the window shows: a show may come from anybody, and none of them runs a script. */
export const MEDIA_POLICY = "sandbox; default-src 'none'; style-src 'unsafe-inline'";
