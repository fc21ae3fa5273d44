import type { Shot } from "../../../shared/records.ts";
import { LIPS_MODEL } from "../requests/models.ts";

/** The shots of "Last Boat Home" as they are written: "3x1" is the first of the third episode. */

export interface Written extends Partial<Shot> {
  /** The still that it shows once it is drawn. */
  motif: string;
}

export const script = {
  "1x1": {
    motif: "booth-dusk",
    description:
      "Ines behind the lit window of the ticket booth, a dark outline against warm light, seen from outside through thin rain at dusk.",
    camera: "Medium, from outside, locked.",
    size: "medium",
    durationSec: 4,
    characters: ["char_ines"],
    place: "place_booth",
    sound: "Rain on a tin roof.",
    line: {
      characterId: "char_ines",
      text: "That’s not what I said.",
      delivery: "dry, not moving",
    },
  },
  "1x2": {
    motif: "ferry-dusk",
    description:
      "The ferry alone on open water at dusk, two rows of windows lit, a pale moon high to its left.",
    camera: "Wide, locked.",
    size: "wide",
    durationSec: 5,
    characters: [],
    place: "place_ferry",
    sound: "The horn, once. The engine takes the weight.",
  },
  "1x3": {
    motif: "ines-night",
    description:
      "Close on Ines in profile, facing right, eyes open and very still, small lights soft behind her at night.",
    camera: "Close-up, the slightest push in.",
    size: "close",
    durationSec: 4,
    characters: ["char_ines"],
    place: "place_deck",
    sound: "Wind, held back.",
    line: {
      characterId: "char_ines",
      text: "There’s only one stop.",
      delivery: "slower than she meant",
    },
    lips: true,
  },
  "2x1": {
    motif: "gangway-dusk",
    description:
      "Tomas stands at the top of the gangway at dusk, a black outline in the tall lit door, feet together, waiting.",
    camera: "From below, locked.",
    size: "medium",
    durationSec: 4,
    characters: ["char_tomas"],
    place: "place_ferry",
    sound: "The gangway creaks on its rollers.",
    line: {
      characterId: "char_tomas",
      text: "Mind the step.",
      delivery: "warm, out of habit",
    },
  },
  "2x2": {
    motif: "cabin-dusk",
    description:
      "Ines sits alone on a bench in the lower deck, seen from behind, before three rounded windows with the sunset in them at dusk. Every other bench is empty.",
    camera: "Medium, from behind, locked.",
    size: "medium",
    durationSec: 6,
    characters: ["char_ines"],
    place: "place_deck",
    sound: "The engine through the floor.",
  },
  "2x3": {
    motif: "tomas-dusk",
    description:
      "Close on Tomas in profile, facing left, eyes lowered under the brim of his hat, small lights soft behind him at dusk.",
    camera: "Close-up, locked.",
    size: "close",
    durationSec: 4,
    characters: ["char_tomas"],
    place: "place_deck",
    sound: "A clock that nobody winds.",
    line: {
      characterId: "char_ines",
      text: "Where do you get off?",
      delivery: "lightly, not looking up",
      offScreen: true,
    },
  },
  "3x1": {
    motif: "captain-dusk",
    description:
      "Maude at the wheel, seen from behind, cap on, looking out through the tall windows at the sunset.",
    camera: "Medium, from behind, locked.",
    size: "medium",
    durationSec: 5,
    characters: ["char_maude"],
    place: "place_wheel",
    sound: "Gauges tick. The wheel answers.",
    line: {
      characterId: "char_maude",
      text: "Ask him what you like. Not his name.",
      delivery: "to the window",
    },
  },
  "3x2": {
    motif: "ines-dusk",
    description:
      "Close on Ines in profile, facing right, eyes open and very still, small lights soft behind her at dusk.",
    camera: "Close-up, the slightest push in.",
    size: "close",
    durationSec: 3,
    characters: ["char_ines"],
    place: "place_wheel",
    sound: "Wind, held back.",
    line: {
      characterId: "char_ines",
      text: "Why not?",
      delivery: "a little too quick",
    },
    lips: true,
  },
  "3x3": {
    motif: "mirror-dusk",
    description:
      "A round mirror hangs on the wheelhouse wall with its face to the planks, only its wooden back and brass rim to be seen at dusk.",
    camera: "Insert, locked.",
    size: "insert",
    durationSec: 5,
    characters: [],
    place: "place_wheel",
    sound: "Its wire ticks against the wall.",
    line: {
      characterId: "char_maude",
      text: "Because he’ll ask for yours.",
      delivery: "after a while",
      offScreen: true,
    },
    still: true,
  },
  "3x4": {
    motif: "queue-dusk",
    description:
      "The last passengers wait along the quay at dusk with their backs to us, Tomas nearest and a little apart; beyond them lies the ferry with its windows lit.",
    camera: "Wide, locked.",
    size: "wide",
    durationSec: 4,
    characters: ["char_tomas"],
    place: "place_booth",
    sound: "Shoes and suitcases on wet stone.",
    line: {
      characterId: "char_ines",
      text: "Eleven. And you.",
      delivery: "meeting his eye",
      offScreen: true,
    },
  },
  "3x5": {
    motif: "gangway-dusk",
    description:
      "Tomas stands at the top of the gangway at dusk, a black outline in the tall lit door, feet together, waiting.",
    camera: "From below, locked.",
    size: "medium",
    durationSec: 4,
    characters: ["char_tomas"],
    place: "place_ferry",
    sound: "The gangway creaks on its rollers.",
    line: {
      characterId: "char_tomas",
      text: "Mind the step.",
      delivery: "exactly as last night",
    },
  },
  "3x6": {
    motif: "tomas-dusk",
    description:
      "Close on Tomas in profile, facing left, eyes lowered under the brim of his hat, small lights soft behind him at dusk.",
    camera: "Close-up, locked.",
    size: "close",
    durationSec: 4,
    characters: ["char_tomas"],
    place: "place_ferry",
    sound: "A clock that nobody winds.",
    line: {
      characterId: "char_ines",
      text: "Who wrote it out for you?",
      delivery: "as if it were nothing",
      offScreen: true,
    },
  },
  "3x7": {
    motif: "rail-dusk",
    description:
      "Tomas alone at the ship’s rail with his back to us at dusk, the sun going down over the water beyond.",
    camera: "Medium, from behind, locked.",
    size: "medium",
    durationSec: 5,
    characters: ["char_tomas"],
    place: "place_ferry",
    sound: "Water along the hull.",
    line: {
      characterId: "char_tomas",
      text: "The woman at the booth. I married her.",
      delivery: "proud of it",
    },
  },
  "3x8": {
    motif: "cabin-night",
    description:
      "Ines sits alone on a bench in the lower deck, seen from behind, before three rounded windows with the dark sea in them at night. Every other bench is empty.",
    camera: "Medium, from behind, locked.",
    size: "wide",
    durationSec: 6,
    characters: ["char_ines"],
    place: "place_deck",
    sound: "The engine through the floor.",
    line: {
      characterId: "char_maude",
      text: "Ten minutes to the island.",
      delivery: "over the loudspeaker, official",
      offScreen: true,
      through: "radio",
    },
  },
  "3x9": {
    motif: "two-night",
    description:
      "Ines on the left and Tomas on the right, face to face in profile, a soft light between them at night.",
    camera: "Two-shot at eye level, locked.",
    size: "medium",
    durationSec: 6,
    characters: ["char_ines", "char_tomas"],
    place: "place_ferry",
    sound: "The engine stops. They are there.",
    line: {
      characterId: "char_tomas",
      text: "Like my little girl. She’s seven.",
      delivery: "delighted, to a stranger",
    },
    lips: true,
    model: LIPS_MODEL,
  },
} satisfies Record<string, Written>;
