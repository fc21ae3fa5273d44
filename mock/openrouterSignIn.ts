import { createHash } from "node:crypto";
import { type Asked, fields, Refused, type Route, text } from "./exchange.ts";

/** OpenRouter's sign-in: the page on which a creator lets an application in, and the exchange of its code for a key. */

const escaped = (address: URL): string => address.href.replaceAll("&", "&amp;");

function consentPage({ query }: Asked): string {
  const back = new URL(query.get("callback_url") ?? "");
  const authorized = new URL(back);
  // The code is the challenge itself: the exchange needs no memory to check what answers it.
  authorized.searchParams.set("code", query.get("code_challenge") ?? "");
  return `<!doctype html><meta charset="utf-8"><title>Stand-in for OpenRouter</title>
<p>An application asks for a key of your account.</p>
<p><a href="${escaped(authorized)}">Authorize</a> <a href="${escaped(back)}">Refuse</a></p>`;
}

function keyFor({ body }: Asked): string {
  const { code, code_verifier, code_challenge_method: method } = fields(body);
  const challenge = createHash("sha256").update(text(code_verifier)).digest("base64url");
  if (method !== "S256" || code !== challenge) throw new Refused(403, "Invalid code or verifier");
  return `sk-or-v1-${createHash("sha256").update(challenge).digest("hex")}`;
}

export function signIn(asked: Asked): Route | undefined {
  switch (`${asked.method} ${asked.path}`) {
    case "GET /auth": {
      const mediaType = "text/html";
      const answer = () => ({ bytes: Buffer.from(consentPage(asked)), mediaType });
      return { operation: "consent", answer };
    }
    case "POST /api/v1/auth/keys":
      return { operation: "exchange", answer: () => ({ json: { key: keyFor(asked) } }) };
    default:
      return undefined;
  }
}
