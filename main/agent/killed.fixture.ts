import { appendFileSync } from "node:fs";
import { mockEndpoints } from "../providers/hosts.ts";
import { streamText } from "../providers/text/streamText.ts";
import { ProjectStore } from "../store/store.ts";
import { startDraft } from "./checkpoints.ts";

/** A desk in a process of its own, to be killed while a show is written. It notes what arrives, and what it saves. */

const [, , root = "", origin = "", access = "", heard = "", saved = ""] = process.argv;

const facts = { provider: "openrouter", model: "anthropic/claude-sonnet-5.5", json: true } as const;
const draft = startDraft({
  store: new ProjectStore(root),
  draft: { id: "run_1", task: "show", ...facts },
  writes: () => true,
  every: 5,
  onWrite: ({ text }) => appendFileSync(saved, `${text.length}\n`),
});
let text = "";
const run = await streamText({
  ...facts,
  access,
  messages: [
    { role: "system", content: 'Answer: {"plan":[]}' },
    { role: "user", content: "{}" },
  ],
  maxTokens: 10_000,
  endpoints: mockEndpoints(origin),
  onToken(piece) {
    appendFileSync(heard, piece);
    text += piece;
    draft.grow(text);
  },
});
draft.land(run.text);
