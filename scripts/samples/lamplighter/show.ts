/*
 * Describes one short film as plain data: its texts, its one character, its places, its shots in
 * running order, and its music. Nothing is drawn or played here, because the stills are handed on
 * as functions and the score as it was written. The parts refer to each other by string: a picture
 * is named by its key in the stills, while a shot names its character and place by the name given
 * in the lists above it. Renaming one of these means changing each mention of it.
 */
import type { Sample } from "../sample.ts";
import { SCORE } from "./score.ts";
import { STILLS } from "./stills.ts";

/**
 * The type argument is the union of the still names, so it changes whenever a still is added,
 * renamed or removed. The eight shots use the eight stills once each, in the order in which the
 * stills are defined. Six shots last 3 seconds and the last two 4.5, so the film runs 6 * 3 + 2 *
 * 4.5 = 27 seconds; a change there shifts the pictures against the music. Place names must match
 * to the letter, down to the curly apostrophe in the bedroom's name.
 */
export const lamplighter: Sample<keyof typeof STILLS> = {
  id: "lamplighter",
  title: "The Lamplighter",
  format: "vertical",
  logline: "An old man lights every lamp in town. Then he looks up, and the moon is out.",
  styleNote: "Lamp light against deep blue. One yellow coat.",
  episode: {
    title: "The moon is out",
    summary:
      "Emil has lit the last lamp of the evening when he sees that nobody has lit the moon. He ties his ladders together and climbs up to do it himself.",
    hook: "The whole town glows, and above it hangs a dark moon.",
    cliffhanger: "He has only just gone to bed. Now the sun is out, too.",
  },
  pictures: STILLS,
  poster: "shining",
  cast: [
    {
      name: "Emil",
      role: "Lights the lamps",
      look: "A round old man with a white moustache and round glasses, in a long yellow coat, a red scarf and a tall black hat with a red band.",
      personality: "Thorough. Has never left a lamp dark.",
      portrait: "looking",
      body: "street",
    },
  ],
  places: [
    {
      name: "The town",
      look: "Steep blue roofs, close together, and street lamps of black iron along the cobbles.",
      picture: "dark",
    },
    {
      name: "The sky",
      look: "Deep blue and full of stars, with a large moon that somebody has to light.",
      picture: "touching",
    },
    {
      name: "Emil’s room",
      look: "A narrow bed below a window over the roofs. His hat hangs on his ladder.",
      picture: "morning",
    },
  ],
  shots: [
    {
      picture: "street",
      description:
        "Dusk. Emil comes along the street with his ladder. One lamp burns behind him, the next is dark.",
      size: "wide",
      seconds: 3,
      cast: ["Emil"],
      place: "The town",
    },
    {
      picture: "lighting",
      description: "High on the ladder, he holds his pole to the lamp. It catches.",
      size: "medium",
      seconds: 3,
      cast: ["Emil"],
      place: "The town",
    },
    {
      picture: "dark",
      description: "Every lamp is lit. He looks up. The moon is not.",
      size: "wide",
      seconds: 3,
      cast: ["Emil"],
      place: "The town",
    },
    {
      picture: "looking",
      description: "His face. A dark moon in each of his glasses.",
      size: "close",
      seconds: 3,
      cast: ["Emil"],
      place: "The town",
    },
    {
      picture: "climbing",
      description:
        "All the ladders of the town, tied together, lean against the moon. He is halfway up, with his little flame.",
      size: "wide",
      seconds: 3,
      cast: ["Emil"],
      place: "The sky",
    },
    {
      picture: "touching",
      description: "His hand holds the flame to the edge of the moon. It begins to glow there.",
      size: "insert",
      seconds: 3,
      cast: ["Emil"],
      place: "The sky",
    },
    {
      picture: "shining",
      description: "The moon shines on every roof. On top of the ladder, Emil waves.",
      size: "wide",
      seconds: 4.5,
      cast: ["Emil"],
      place: "The sky",
    },
    {
      picture: "morning",
      description:
        "Morning. Emil in bed, his eyes wide open. Outside, a cock looks at a sun that nobody has lit.",
      size: "medium",
      seconds: 4.5,
      cast: ["Emil"],
      place: "Emil’s room",
    },
  ],
  music: "A waltz on a music box kicks in at once.",
  score: SCORE,
};
