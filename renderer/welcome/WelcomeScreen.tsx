/*
 * Draws the home screen and brings every way to open something, by a press, a drop, a recent
 * folder or a sample, through one function. That function runs the request as an attempt and
 * passes the answer on: a project or a held folder to the store, a folder without a show to a
 * toast. Samples and recent folders are asked for on mount, and their sections are left out while
 * the lists are empty. The price of an episode comes in later, so nothing else waits for it.
 */
import { useEffect, useMemo, useState } from "react";
import type { RecentFolder } from "../../shared/bridge.ts";
import type { OpenAnswer } from "../../shared/folder.ts";
import type { SampleShow } from "../../shared/show/sampleShow.ts";
import { useAttempt } from "../app/attempt.ts";
import { firstFrame } from "../app/late.tsx";
import { inRoom } from "../app/marks.ts";
import { EPISODE_STEPS } from "../app/steps.ts";
import { useStore } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import type { typicalVerticalPrice } from "../takes/crewPrices.ts";
import { relativeTime } from "../ui/dates.ts";
import { DOT_SEPARATOR, tidyDots } from "../ui/dots.ts";
import { FeedbackButton } from "../ui/FeedbackButton.tsx";
import { FolderIcon } from "../ui/icons.ts";
import { formatUsd } from "../ui/money.ts";
import { Press } from "../ui/Press.tsx";
import { SettingsButton } from "../ui/SettingsButton.tsx";
import { WithAmount } from "../ui/WithAmount.tsx";
import { Wordmark } from "../ui/Wordmark.tsx";
import { DropFolder } from "./DropFolder.tsx";
import { FeaturedSample } from "./FeaturedSample.tsx";
import { SampleRow } from "./SampleRow.tsx";
import "./WelcomeScreen.css";

/** What main lists when the screen opens, and how to ask for it again. A list that can't be read stays as it is. */
function useList<Item>(ask: () => Promise<Item[]>): [list: Item[], read: () => void] {
  // Empty until the answer comes, so a list still on its way looks the same as one with nothing in
  // it.
  const [list, setList] = useState<Item[]>([]);
  // The empty handler keeps the old list and leaves no rejection unhandled. The void matters as
  // well, since an effect may return nothing but a cleanup function. This function is new at each
  // render: as a dependency of the effect it would ask again after each answer.
  const read = () => void ask().then(setList, () => {});
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is asked once.
  useEffect(read, []);
  return [list, read];
}

/** The window's home: a new show, the creator's own ones, and samples to see what comes of it. */
export function WelcomeScreen({ onMake }: { onMake: () => void }) {
  const { info, setProject, setHeld, toast } = useStore();
  // One flag for all the ways to open, so a running request makes the others wait too. A drop has
  // no press to disable, so its handler checks the flag itself.
  const { attempt, busy } = useAttempt();
  const t = useWords();
  const [samples] = useList(mivo.samples);
  const [recent, readRecent] = useList(mivo.recentProjects);

  // Takes a function and not a promise, so that the request starts inside the attempt and its
  // failure is caught there.
  const open = (opening: () => Promise<OpenAnswer>) =>
    attempt(async () => {
      const answer = await opening().catch((error) => {
        // What can't be opened may be gone.
        readRecent();
        // Thrown on, so that the attempt learns of the failure and nothing below runs without an
        // answer.
        throw error;
      });
      // Without an answer the screen stays as it is, with no toast.
      if (!answer) return;
      // The kinds of answer are told apart by their keys. What has neither "held" nor "notMivo" is
      // the project itself, so a new kind of answer needs its own branch before the last one.
      if ("held" in answer) setHeld(answer.held);
      else if ("notMivo" in answer) {
        toast(t("show:welcome.notMivo", { name: answer.notMivo.name }));
      } else setProject(answer);
    });

  return (
    <DropFolder
      onDrop={(path) => !busy && open(() => mivo.openProject(path, { dropped: true }))}
      className="welcome"
      {...inRoom("welcome")}
    >
      <main>
        <div className="welcome-top">
          <section>
            <header>
              <Wordmark height={40} eyes="var(--accent)" pupils="var(--ink)" />
              <p>{tidyDots(t("show:welcome.kicker"))}</p>
            </header>
            <h1>{t("show:welcome.line")}</h1>
            <p className="welcome-lead">{t("show:welcome.body")}</p>
            <div className="welcome-presses">
              <Press look="go" waiting={busy} onClick={onMake}>
                {t("show:welcome.newShow")}
              </Press>
              <Press waiting={busy} onClick={() => open(() => mivo.openProject())}>
                <FolderIcon />
                {t("show:welcome.open")}
              </Press>
            </div>
            <Billed />
            <HowItIsMade />
          </section>
          {samples.length > 0 && (
            <Samples
              samples={samples}
              busy={busy}
              onOpen={(id) => open(() => mivo.openSample(id))}
            />
          )}
        </div>
        {recent.length > 0 && (
          <Recent
            folders={recent}
            busy={busy}
            onOpen={(root) => open(() => mivo.openProject(root))}
          />
        )}
      </main>
      <footer>
        <span>{tidyDots(t("show:welcome.promise"))}</span>
        <FeedbackButton />
        <SettingsButton />
        <span>{t("show:welcome.version", { version: info.version })}</span>
      </footer>
    </DropFolder>
  );
}

/** Who is paid, and about how much for an episode. The price takes rules that the first frame does without. */
function Billed() {
  const { catalog } = useStore();
  const t = useWords();
  // Holds the pricing function and not a price, so a catalog that comes or changes later is priced
  // without another import. The setter gets it wrapped in an arrow function, because React calls a
  // function it is given and would store the result instead.
  const [priceIn, setPriceIn] = useState<typeof typicalVerticalPrice>();
  useEffect(() => {
    firstFrame
      .then(() => import("../takes/crewPrices.ts"))
      .then(
        (rules) => setPriceIn(() => rules.typicalVerticalPrice),
        () => {
          // The sentence says as much without it.
        },
      );
  }, []);
  // Undefined while the rules are on their way, after a failed import, or where the rules give no
  // price. The sentence without an amount is shown in all three cases.
  const usd = useMemo(() => priceIn?.(catalog ?? undefined), [priceIn, catalog]);
  const amount = formatUsd(usd, 0);
  return (
    <p className="welcome-billed">
      {usd === undefined ? (
        t("show:welcome.billedUnpriced")
      ) : (
        <WithAmount text={t("show:welcome.billed", { amount })} amount={amount} />
      )}
    </p>
  );
}

/**
 * Each step needs two texts, one under show:step and one under show:welcome.how, so a step added
 * to EPISODE_STEPS needs both. The drawn number counts from 1 and is hidden from screen readers,
 * since the list is an ordered one.
 */
function HowItIsMade() {
  const t = useWords();
  return (
    <div className="welcome-how">
      <h2>{t("show:welcome.how.title")}</h2>
      <ol>
        {EPISODE_STEPS.map((step, place) => (
          <li key={step}>
            <i aria-hidden>{place + 1}</i>
            <span>
              <b>{t(`show:step.${step}`)}</b>
              {DOT_SEPARATOR}
              {t(`show:welcome.how.${step}`)}
            </span>
          </li>
        ))}
      </ol>
    </div>
  );
}

interface SamplesProps {
  samples: SampleShow[];
  busy: boolean;
  onOpen: (id: string) => void;
}

/** One of them large, and the only one that plays. */
function Samples({ samples, busy, onOpen }: SamplesProps) {
  const t = useWords();
  // Undefined until a sample is played, and until then the first one is large.
  const [chosen, setChosen] = useState<string>();
  // Once true it stays so: playing another sample changes which one plays, not whether one does.
  const [playing, setPlaying] = useState(false);
  // An id that is no longer listed falls back to the first sample. The result is an object of the
  // same array, so the rows below can leave it out by identity.
  const featured = samples.find(({ id }) => id === chosen) ?? samples[0];
  // Another id changes the key of the large sample, which is then mounted anew at its first
  // episode. With "The Night Shift" at episode 2, a press on "Open Late" starts episode 1 of that
  // one, and "The Night Shift" goes back to a row.
  const play = (id: string) => {
    setChosen(id);
    setPlaying(true);
  };
  // Only an empty list gets here, and the screen doesn't draw this section for one. The check also
  // narrows the type for the lines below.
  if (!featured) return null;
  return (
    <section>
      <h2>{t("show:welcome.samples")}</h2>
      <FeaturedSample
        key={featured.id}
        sample={featured}
        busy={busy}
        playing={playing}
        onPlay={() => play(featured.id)}
        onOpen={() => onOpen(featured.id)}
      />
      {samples
        .filter((sample) => sample !== featured)
        .map((sample) => (
          <SampleRow
            key={sample.id}
            sample={sample}
            busy={busy}
            onPlay={() => play(sample.id)}
            onOpen={() => onOpen(sample.id)}
          />
        ))}
    </section>
  );
}

interface RecentProps {
  folders: RecentFolder[];
  busy: boolean;
  /**
   * Gets the folder's path and not its name, so two shows of the same name stay apart.
   */
  onOpen: (root: string) => void;
}

/**
 * The buttons are marked with aria-disabled and not disabled, so the one that was pressed keeps
 * the keyboard's focus while its folder opens. They can still be clicked, which is why the handler
 * checks busy first.
 */
function Recent({ folders, busy, onOpen }: RecentProps) {
  const t = useWords();
  return (
    <section className="welcome-recent">
      <h2>{t("show:welcome.recent")}</h2>
      <ul>
        {folders.map(({ root, name, tagline, openedAt }) => (
          <li key={root}>
            <button type="button" aria-disabled={busy} onClick={() => busy || onOpen(root)}>
              <b>{name}</b>
              <span>{tagline}</span>
              <time>{relativeTime(openedAt)}</time>
            </button>
          </li>
        ))}
      </ul>
    </section>
  );
}
