/*
 * Holds the English texts that differ when the work is a film, laid out in the same tree as the
 * show and episode texts they stand in for. The imports are type-only: they disappear at run time,
 * so this object carries its own texts and none of the ones it leaves out. The satisfies clause at
 * the end checks each path against those two trees, which catches a key that was renamed there but
 * not here. It does not compare placeholders: a text that drops {{usd}} or misspells {{model}}
 * still compiles, so those names have to be matched by hand with the text being replaced.
 */
import type { episode } from "./episode.ts";
import type { show } from "./show.ts";

/**
 * Makes a tree optional at each depth, so a film can replace one text inside a group without
 * repeating its neighbours. A text leaf is widened to string: if the base type holds the literal
 * “Write the episode”, asking for T[Name] itself would reject “Write the film”. Anything else
 * recurses, so show.next.writeEpisode is checked as show, then next, then a string. Used with
 * satisfies on an object literal, a misspelled key is a compile error, but a missing one is not: a
 * new show or episode text that says “episode” raises nothing here and has to be added by hand.
 */
type Some<T> = { readonly [Name in keyof T]?: T[Name] extends string ? string : Some<T[Name]> };

/** A film is told as a single episode is, but for these texts, which would name it one. */
export const film = {
  show: {
    page: {
      crewUpdate: {
        writingHint:
          "Your film was written with {{name}} {{version}}’s: its rules, its pace and its music.",
        overrideText:
          "The film is written with {{model}}: the crew’s writer applies when that is off.",
        moved: "The film was written since you opened this: what changes is not the same.",
      },
    },
    next: {
      writeEpisode: "Write the film",
      writeLine: "Mivo writes the film shot by shot, from the plan.",
    },
    episodes: {
      title: "The film",
      none: "The film is not written yet.",
    },
    crewAdjust: {
      scope: {
        references:
          "The cast and the places are the show’s: their next drawing uses the new model.",
        clear: "For the film’s next clips and pictures, retakes included.",
      },
      roles: {
        cost: "For the film, about",
        text: "Writes the film",
        linesHint: "A few in the film, said on a face",
        also: "Also in the film: the voices and the music the show chose ({{voices}}), and retakes ({{retakes}}). The cast and the places are drawn once ({{prep}}).",
      },
      menu: {
        episode: "For the film, about",
        foot: {
          image:
            "Only models that draw from references at {{ratio}}, with a price Mivo can read. “For the film” is this role’s share of it, at its length.",
          video:
            "Only models that film from a picture at {{ratio}}, with a price Mivo can read. “For the film” is this role’s share of it, at its length.",
        },
      },
      foot: {
        price: "A film of {{length}}: about {{now}}",
        priceMoved: "The film: about {{now}} now → {{after}} adjusted",
      },
    },
  },
  episode: {
    steps: { label: "The film’s steps" },
    gone: { title: "This film is no longer in the folder" },
    meter: {
      episode: "This film",
      episodeShort: "Film",
      setCeiling: "Set a ceiling for this film",
      changeCeiling: "Change this film’s ceiling, now {{usd}}",
      ceilingField: "This film’s ceiling, in dollars",
    },
    money: { overCeiling: "This would take the film past its {{usd}} ceiling." },
    script: {
      sentence: "Your film, shot by shot. Change anything; nothing costs money until you draw.",
      noShots: "No shots yet. Add one, or rewrite the film with a note.",
      inNoShot: "not in this film",
      letGo: "Back to the film",
    },
    rewrite: {
      note: "What should change in the film?",
      press: "Rewrite the film",
      done: "The film is rewritten.",
    },
    board: {
      sentence:
        "Draw the look, the cast and the places, then a picture for every shot, then hear every line. Play the board to watch your film before anything is filmed.",
      noLines: "Nobody speaks in this film.",
      animaticOf: "The board of the film, played",
    },
    film: {
      modelScope: "For this film’s next clips. Clips already filmed keep theirs.",
      backToEpisodeModel: "Use the film’s model",
    },
    cut: {
      sentence:
        "Your film, assembled: the clips, the lines, the music and the captions. Trim, hold, and export.",
      renderingWords: "Assembling the film on this Mac…",
      playerOf: "The film, cut",
      musicComposed: "Composed for this film by {{model}}.",
      musicComposing:
        "Composing a piece with {{model}}: a minute or two. It becomes the film’s music when it lands.",
      listenLabel: "Listen to the film’s music",
    },
    export: {
      title: "Export the film",
      thumbnailHint: "A still of the film, for the post.",
    },
    reel: { label: "The film’s shots" },
  },
} satisfies Some<{ show: typeof show; episode: typeof episode }>;
