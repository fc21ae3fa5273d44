import { expect, test } from "vitest";
import { filmTemplate } from "../shared/show/film.ts";
import { FORMATS } from "../shared/show/formats.ts";
import { type Fields, fields, list } from "./exchange.ts";
import { write } from "./writer.ts";

const ask = (shape: string, show: object, maxTokens = 20_000): Fields =>
  fields(
    JSON.parse(
      write(
        [
          { role: "system", content: `Write.\nAnswer: ${shape}` },
          { role: "user", content: JSON.stringify({ show, cast: [{ name: "Ida" }] }) },
        ],
        maxTokens,
      ),
    ),
  );
const sum = (of: unknown) =>
  list(of).reduce<number>((all, one) => all + Number(fields(one).seconds), 0);

test("a season is planned to its last episode, and an episode fills its time", () => {
  const show = { format: "vertical", targetSec: 75, seasonSize: 12 };
  expect(ask('{"title":"","plan":[{"n":1}],"cast":[]}', show).plan).toHaveLength(12);
  const episode = ask('{"n":5,"title":"","shots":[{"line":{}}]}', show);
  expect(episode.n).toBe(5);
  expect(sum(episode.shots)).toBeCloseTo(75);
  for (const { seconds, characters } of list(episode.shots).map(fields)) {
    expect(seconds).toBeLessThanOrEqual(FORMATS.vertical.shotSec.max);
    expect(characters).toEqual(["Ida"]);
  }
});

test("a film's scenes last as long as its story, and its shots cover each of them", () => {
  const show = { format: "film", targetSec: 300 };
  const { plan } = ask('{"title":"","plan":[{"n":1}],"cast":[]}', show);
  expect(sum(plan)).toBe(filmTemplate(300).storySec);
  const film = ask('{"n":1,"title":"","scenes":[{"n":1}]}', { ...show, plan });
  expect(list(film.scenes).map((scene) => Math.round(sum(fields(scene).shots)))).toEqual(
    list(plan).map((scene) => fields(scene).seconds),
  );
});

test("a single shot is written again alone", () => {
  const show = { format: "vertical", targetSec: 75 };
  expect(ask('{"shots":[{}]}', show, 2500).shots).toHaveLength(1);
});
