import { expect, test } from "vitest";
import { ollamaServes } from "./ollama.ts";

const tags = {
  models: [
    { name: "llama3.2:3b" },
    { name: "gpt-oss:120b-Cloud" },
    { name: "kimi-k3:cloud" },
    { name: "my-cloud" },
    { name: "shared:8b", remote_host: "https://models.example:8443" },
    { name: "" },
    { name: "a".repeat(200) },
    "no model",
  ],
};
const away = {
  "ollama:gpt-oss:120b-Cloud": "ollama.com",
  "ollama:kimi-k3:cloud": "ollama.com",
  "ollama:shared:8b": "models.example:8443",
};

test.each([
  ["http://localhost:11434", {}],
  ["http://127.0.4.1:11434", {}],
  ["http://[::1]:11434", {}],
  [
    "http://studio.local:11434",
    { "ollama:llama3.2:3b": "studio.local:11434", "ollama:my-cloud": "studio.local:11434" },
  ],
])("which models of %s run on another machine", (address, ofServer) => {
  const { models, elsewhere } = ollamaServes(address, tags);
  expect(models).toHaveLength(5);
  expect(elsewhere).toEqual({ ...away, ...ofServer });
});
