import type { Character, PlanBeat, Show, ShowPlace } from "../../../shared/records.ts";
import { startShow } from "../../../shared/show/startShow.ts";
import { originalityOf } from "../../../shared/writer/originality.ts";
import { character } from "../takes.fixture.ts";

/** The design of "Last Boat Home": who is in it, where it plays, what it looks like, and its season. */

/** The file of a take, which is named for the still that it shows. */
export const mediaOf = (takeId: string, still: string, extension = "jpg"): string =>
  `media/${takeId}/${still}.${extension}`;

const voice = (voiceId: string, name: string) =>
  ({ provider: "openrouter", voiceId, name, model: "openrouter:elevenlabs/eleven-v4" }) as const;

export const cast: Character[] = [
  character("char_ines", "Ines", {
    role: "Sells the tickets and counts the heads",
    look: "A woman of 37 with warm brown skin, a straight nose, dark eyes and a thick black chin-length bob; a long black coat and a wide knitted scarf in bright orange, wound once round her neck.",
    personality: "Exact, dry, kinder than she sounds. Counts when she is afraid.",
    voice: voice("sarah", "Sarah"),
    images: [mediaOf("gen_inesportrait", "ines-dusk"), mediaOf("gen_inesbody", "pier-dusk")],
  }),
  character("char_tomas", "Tomas", {
    role: "The twelfth passenger",
    look: "A man of 34 with warm brown skin, a straight nose, a clean-shaven, gentle face and short black hair; a black felt hat with a very wide brim and a long black coat to the ankles.",
    personality: "Courteous, cheerful, always a little late. Never asks why.",
    voice: voice("daniel", "Daniel"),
    images: [mediaOf("gen_tomasportrait", "tomas-dusk"), mediaOf("gen_tomasbody", "rail-dusk")],
  }),
  character("char_maude", "Maude", {
    role: "The captain, Ines’s mother",
    look: "An upright woman of 64 who looks younger, with warm brown skin, fine features and hair dyed black, pinned in a round bun; a plain navy-blue captain’s coat with a high collar, and at the wheel a peaked cap.",
    personality: "Says the least that will do. Has not looked behind her in thirty years.",
    voice: voice("matilda", "Matilda"),
    images: [mediaOf("gen_maudeportrait", "maude-dusk"), mediaOf("gen_maudebody", "captain-dusk")],
  }),
];

export const places: ShowPlace[] = [
  {
    id: "place_booth",
    name: "The booth",
    look: "A narrow black wooden ticket booth on the town quay, with a slanted roof, a short pale signboard without words and one wide window that glows amber from inside; wet paving in front.",
    picture: mediaOf("gen_booth", "booth-dusk"),
  },
  {
    id: "place_pier",
    name: "The pier",
    look: "The island’s wooden pier: bare dark planks running straight out into calm water, one lamp on a curved iron pole, low black hills to the left and right.",
    picture: mediaOf("gen_pier", "pier-night"),
  },
  {
    id: "place_ferry",
    name: "The ferry",
    look: "A small old ferry with a black hull, two stepped decks with rows of amber windows, a short mast with a red lamp and one rust-red funnel; its boarding door is a tall arch above a steep ribbed gangway.",
    picture: mediaOf("gen_ferry", "ferry-dusk"),
  },
  {
    id: "place_deck",
    name: "The lower deck",
    look: "A low saloon with dark red benches trimmed in brass, before three rounded windows close to the water; a narrow dark red passage with one round red ceiling lamp leads to it.",
    picture: mediaOf("gen_deck", "cabin-dusk"),
  },
  {
    id: "place_wheel",
    name: "The wheelhouse",
    look: "A narrow wheelhouse with tall windows over the bow, a black console with round gauges and orange needles, and on the plank wall a round brass mirror that hangs with its face to the wall.",
    picture: mediaOf("gen_wheel", "mirror-dusk"),
  },
];

const plan: PlanBeat[] = [
  {
    n: 1,
    title: "Twelve on, eleven off",
    summary:
      "Ines has just taken over the ticket booth of the last ferry home. She counts twelve people on and eleven off. The captain, her mother Maude, says that’s everybody. One window stays lit, and in it sits a man who says that this isn’t his stop.",
    hook: "Ines, to a man at the ticket window: “You never got off last night.”",
    cliffhanger: "Maude, who swore there was nobody: “Is he gone?”",
  },
  {
    n: 2,
    title: "The warm seat",
    summary:
      "Ines rides home three rows behind him. He’s on his way home too, he says, and somebody is waiting up. The lamps fail for as long as a breath. Then there is only his seat, still warm, and on it a ticket that is thirty years old.",
    hook: "“Is who gone?” “The light. I said the light.”",
    cliffhanger: "The ticket is in her mother’s handwriting.",
  },
  {
    n: 3,
    title: "The name on the ticket",
    summary:
      "Maude allows every question but one. Ines takes the ticket back to its owner and learns who wrote it out for him: the woman at the booth. He married her. Then she asks the one question.",
    hook: "Maude, with her back to us: “Ask him what you like. Not his name.”",
    cliffhanger: "“Ines? Like my little girl. She’s seven.”",
  },
  {
    n: 4,
    title: "Maude does not turn round",
    summary:
      "Thirty years ago Tomas came late for the last boat, jumped for it, and was never found. The next spring he sat in his old seat, still on his way home from the same Tuesday. Maude learned to steer so that he would have a boat. She has never gone down to him. He is looking for a woman of thirty-four.",
    hook: "“Who do you dye your hair for, Mum?”",
    cliffhanger: "“I told him the truth once. He stayed away nine years.”",
  },
  {
    n: 5,
    title: "Thirty years of Tuesdays",
    summary:
      "So Ines says nothing and rides with her father, forty minutes a night. He tells her all about his daughter. Nobody has ever described her so well. On the quay a notice goes up on the booth: the ferry is sold, and Friday is its last crossing.",
    hook: "“What day is it?” “Tuesday,” says Ines. It is Wednesday.",
    cliffhanger:
      "“If I’m late next week, will you hold the boat for me?” There is no boat next week.",
  },
  {
    n: 6,
    title: "The mirror",
    summary:
      "Two crossings left. Without a boat he has no way home and nowhere to be in the meantime. Ines wants her mother to go down to him, and Maude won’t leave the wheel. So Ines takes the mirror off its nail and turns it round.",
    hook: "The wooden back of a mirror, and a hand that reaches for it.",
    cliffhanger: "In the glass, behind Maude: Tomas in the door, his hat in his hands.",
  },
  {
    n: 7,
    title: "One minute",
    summary:
      "He sees her hair, her hands, the year. Maude tells him what she has told nobody: they had quarrelled that night, and she rang the boat away a minute early, so that he’d have to run. He thinks about it. Then he asks who has been steering all this time.",
    hook: "Maude, to a man who has not aged a day: “One of us had to get old.”",
    cliffhanger:
      "On the last crossing he stops in the lit door: “And if there’s nothing under my foot?”",
  },
  {
    n: 8,
    title: "Twelve",
    summary:
      "The whole island has come to see the last boat in. Ines counts them off: nine, ten, eleven. Tomas stands in the door, and no one dares to help. Maude leaves the wheel, turns round, walks past him down the gangway and holds out her hand. “Mind the step,” she says. And Ines gets to say the number.",
    hook: "Ines, at the foot of the gangway: “I’ve lost count. On purpose.”",
    cliffhanger: "“Twelve.” He is ashore. Behind them, in the empty ferry, a lamp goes on.",
  },
];
const designed: Show = {
  ...startShow(
    {
      format: "vertical",
      idea: "A ferry clerk notices a passenger who gets on every night and never gets off",
      style: "painted",
      styleNote: "Lamp light against deep blue. One orange thing in every frame.",
      language: "en",
      targetSec: 60,
      seasonSize: plan.length,
    },
    "Last Boat Home",
  ),
  logline:
    "Ines sells the tickets for the last ferry home. Every night twelve people go aboard and eleven come off, and the captain, her own mother, won’t say who stays.",
  plan,
  planAcceptedAt: "2026-12-12T18:00:00.000Z",
  places,
  look: mediaOf("gen_look", "pier-dusk"),
  storySoFar:
    "Ines, new in the ticket booth, found that one passenger of the last ferry home never gets off, and that her mother Maude, the captain, knows it. The next night she rode three rows behind him. He said he was on his way home, where somebody was waiting up for him. When the lamps failed he vanished. On his seat, still warm, lay a ticket thirty years old, in Maude’s handwriting.",
};

/** Its pictures were checked for being the show's own. */
export const show: Show = {
  ...designed,
  originality: {
    at: "2026-12-12T19:00:00.000Z",
    of: originalityOf(designed, cast) ?? "",
    findings: [],
  },
};
