/*
 * Describes one sample show as data: its texts, cast, places and eight shots, joined to the
 * drawings of stills.ts and the music of score.ts. Pictures are named by their keys in `STILLS`,
 * while shots name people and places by the `name` written here. recordsOf in records.ts later
 * turns those names into ids, and the order of the lists into numbers. The shots last 6 × 3 + 2 ×
 * 4.5 = 27 seconds, as long as the score, so the two must be changed together.
 */
import type { Sample } from "../sample.ts";
import { SCORE } from "./score.ts";
import { STILLS } from "./stills.ts";

/**
 * These must match the `name` of a cast member to the letter, since recordsOf throws on a name
 * that it can't find. The order here is the order of the ids in a shot: Pip, Dot and Moss become
 * char_1, char_2 and char_3 by their places in `cast`.
 */
const raccoons = ["Pip", "Dot", "Moss"];
/**
 * Adds the bear, char_4, for the shots from his arrival on.
 */
const everybody = [...raccoons, "The guest"];

/**
 * The type argument limits `poster`, `portrait`, `body` and each `picture` to keys of `STILLS`, so
 * a misspelled picture fails the type check. Names in a shot's `cast` and `place` are plain
 * strings, and a wrong one shows only when recordsOf runs. Moving a shot gives it another number,
 * and moving a person or a place gives it another id.
 */
export const openLate: Sample<keyof typeof STILLS> = {
  id: "open-late",
  title: "Open Late",
  format: "series",
  logline: "Three raccoons keep a diner open all night, on a road where nobody drives.",
  styleNote: "Neon and warm windows in a dark wood. Rain.",
  episode: {
    title: "One large cocoa",
    summary:
      "Three in the morning, and not one guest. Then two lights come out of the wood. They are not a car.",
  },
  pictures: STILLS,
  poster: "waiting",
  cast: [
    {
      name: "Pip",
      role: "Cooks, and wears the hat",
      look: "A raccoon with heavy eyelids, in a cream apron and a tall soft chef’s hat.",
      personality: "Has seen it all, or says so.",
      portrait: "pip",
      body: "bored",
    },
    {
      name: "Dot",
      role: "Waits at the tables, and for guests",
      look: "A raccoon in a cream apron.",
      personality: "Falls asleep standing up.",
      portrait: "dot",
      body: "bored",
    },
    {
      name: "Moss",
      role: "Washes the cups, and stacks them",
      look: "A raccoon in a cream apron.",
      personality: "Hopes for more cups.",
      portrait: "moss",
      body: "bored",
    },
    {
      name: "The guest",
      role: "Would like a cocoa",
      look: "A brown bear, far too large for a diner, with small round ears.",
      personality: "Very shy.",
      portrait: "guest",
      body: "cocoa",
    },
  ],
  places: [
    {
      name: "The road",
      look: "An empty road through a dark wood of firs.",
      picture: "lights",
    },
    {
      name: "The diner",
      look: "A long low diner with three windows, pink and teal neon, and a neon cup on the roof.",
      picture: "waiting",
    },
    {
      name: "The counter",
      look: "A red counter with a cream top and teal stools. Shelves of cups, and a large clock.",
      picture: "bored",
    },
  ],
  shots: [
    {
      picture: "waiting",
      description: "Night. A diner on an empty road. Three raccoons wait behind its windows.",
      size: "wide",
      seconds: 3,
      cast: raccoons,
      place: "The diner",
    },
    {
      picture: "bored",
      description:
        "Three o’clock. One sleeps on her paw, one stares, one has stacked the cups. Every stool is empty.",
      size: "medium",
      seconds: 3,
      cast: raccoons,
      place: "The counter",
    },
    {
      picture: "lights",
      description: "Rain. Far down the road, two lights come out of the wood.",
      size: "wide",
      seconds: 3,
      cast: [],
      place: "The road",
    },
    {
      picture: "hoping",
      description: "Three noses at the window. A guest!",
      size: "close",
      seconds: 3,
      cast: raccoons,
      place: "The counter",
    },
    {
      picture: "looming",
      description:
        "The lights are eyes. A bear as large as a hill bends over the diner. Inside, only ears are left to see.",
      size: "wide",
      seconds: 3,
      cast: everybody,
      place: "The diner",
    },
    {
      picture: "asking",
      description:
        "He sits at the counter, dripping, and pushes a coin towards an empty cup. Three pairs of ears hide from him.",
      size: "medium",
      seconds: 3,
      cast: everybody,
      place: "The counter",
    },
    {
      picture: "cocoa",
      description: "A towel, a large cocoa, and friends on all sides.",
      size: "medium",
      seconds: 4.5,
      cast: everybody,
      place: "The counter",
    },
    {
      picture: "dawn",
      description:
        "Sunrise. The neon is off. The bear sleeps before the diner in the chef’s hat, and the raccoons sleep on the bear.",
      size: "wide",
      seconds: 4.5,
      cast: everybody,
      place: "The diner",
    },
  ],
  music: "Slow swing kicks in at once: vibraphone, double bass and brushes.",
  score: SCORE,
};
