/*
 * Checks the card that closes a film: its title, heading, credit line and length, in English and
 * in French. The helper builds one scene of four pictures and lets each case edit the show.
 */
import { expect, test } from "vitest";
import type { Show } from "../../shared/records.ts";
import { filmCard } from "./card.ts";
import { episode, made, scene } from "./episode.fixture.ts";

const cardOf = (edited: Partial<Show>) => {
  // Pencil comes twice under different models, lab/0 and lab/3, so two keys must end as one name.
  const names = ["Pencil", "Brush", "Chalk", "Pencil"];
  const generations = names.map((modelLabel, i) =>
    made("image", `picture_${i}`, { model: `lab/${i}`, modelLabel }),
  );
  const shots = generations.map(({ id }) => ({ picture: id }));
  const { show, production } = episode("film", [scene(shots)], { edited });
  const catalog = { image: [], video: [], voice: [], music: [], text: [], fetchedAt: "" };
  return filmCard({ show, production, generations, drafts: [], catalog }, 6);
};

test("a film closes on its title and its makers, in its own language", () => {
  expect(cardOf({ title: " The Last Ferry ", pasted: true })).toEqual({
    title: "The Last Ferry",
    heading: "Made with AI",
    lines: ["Pictures made with Pencil, Brush and Chalk"],
    durationSec: 6,
  });
  // A blank title gives way to the untitled words. As the script is not pasted here, the writer's
  // line comes first.
  expect(cardOf({ title: " ", language: "fr", models: { text: "lab:Plume" } })).toMatchObject({
    title: "Sans titre",
    heading: "Réalisé avec l’IA",
    lines: [expect.stringMatching(/Plume$/), expect.stringMatching(/Pencil, Brush et Chalk$/)],
  });
});
