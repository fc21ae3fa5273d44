import { OLLAMA_ADDRESS } from "../../shared/catalog/providers.ts";
import { parseAddress } from "./addresses.ts";
import { objects, text } from "./fields.ts";

/** What a creator's own Ollama server serves, and on which machine. */

/** Where Ollama runs the models that a server only passes on. */
const HOSTED_OLLAMA = "ollama.com";

const NAME_MAX = 199;

/** The tag of such a model: "gpt-oss:120b-cloud", "qwen3-coder:cloud". */
const PASSED_ON = /:(.*-)?cloud$/i;

const THIS_MAC = /^(localhost|::1|127(\.\d{1,3}){3})$/;

const onThisMac = (address: string): boolean =>
  THIS_MAC.test(
    parseAddress(address)
      ?.hostname.toLowerCase()
      .replace(/^\[|\]$/g, "") ?? "",
  );

const hostOf = (address: string): string => parseAddress(address)?.host || address;

export interface Served {
  /** Model keys, in the server's order. */
  models: string[];
  /** The hosts of those that run on another machine, by key. */
  elsewhere: Record<string, string>;
}

/** `tags` is the server's list of its models. */
export function ollamaServes(address: string, tags: { models?: unknown }): Served {
  const serverAway = onThisMac(address) ? undefined : hostOf(address);
  const served = objects(tags.models).flatMap(({ name: told, remote_host }) => {
    const name = text(told);
    if (name === undefined || name.length > NAME_MAX) return [];
    const passedTo = text(remote_host);
    const host = passedTo ? hostOf(passedTo) : PASSED_ON.test(name) ? HOSTED_OLLAMA : serverAway;
    return [{ key: `ollama:${name}`, host }];
  });
  return {
    models: served.map(({ key }) => key),
    elsewhere: Object.fromEntries(
      served.flatMap(({ key, host }) => (host === undefined ? [] : [[key, host]])),
    ),
  };
}

/** The server's address without its last slash. The text may be anything that a creator pasted, a key among it. */
export function serverAddress(pasted: string): string {
  const address = parseAddress(pasted);
  if (!address || !/^https?:$/.test(address.protocol) || address.username || address.password) {
    throw new Error(
      `Ollama: this is no address that Mivo can ask. It looks like ${OLLAMA_ADDRESS}, without a name or a password.`,
    );
  }
  return pasted.replace(/\/$/, "");
}
