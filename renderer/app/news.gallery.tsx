/*
 * Scenes in which bare components print what they hear from main. Counts and notes stand there
 * twice, so that a test sees whether both views agree. The records scene counts the draws of each
 * row in a map on the global object, where a script in the page can clear and read it.
 */
import { memo } from "react";
import type { Shot, Take } from "../../shared/records.ts";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { lastBoatHome } from "../takes/lastBoatHome/show.fixture.ts";
import { useCounts } from "./counts.ts";
import { useFeedbackState } from "./feedback.ts";
import { useProject } from "./store.tsx";

/** What main tells, as components hear of it. */

const Counts = () => <output>{useCounts()?.days ?? "none"}</output>;
const Notes = () => <output>{useFeedbackState()[0]?.unseen ?? "none"}</output>;

/** How often each was drawn, by the id of its record. */
const draws = new Map<string, number>();
Object.assign(globalThis, { draws });

/**
 * memo compares the record by identity: a row is counted again only when its record is another
 * object.
 */
const Row = memo(function Row({ record }: { record: Shot | Take }) {
  draws.set(record.id, (draws.get(record.id) ?? 0) + 1);
  return <li>{record.id}</li>;
});

function Records() {
  const { productions, generations } = useProject();
  // Shots come before takes, and the draw counts are listed in that order too.
  const shots = productions.flatMap(({ sequences }) => sequences.flatMap(({ shots }) => shots));
  return (
    <ul>
      {[...shots, ...generations].map((record) => (
        <Row key={record.id} record={record} />
      ))}
    </ul>
  );
}

/** Main answers later than it tells. */
const late = () => new Promise<never>((resolve) => Object.assign(globalThis, { answer: resolve }));

export default drawings(import.meta.url, {
  // The request for stats stays open until the test calls the global answer, so news can overtake
  // it.
  counts: () => (
    <Desk answers={{ stats: late }}>
      <Counts />
      <Counts />
    </Desk>
  ),
  notes: () => (
    <Desk>
      <Notes />
      <Notes />
    </Desk>
  ),
  records: () => (
    <Desk boot={{ project: lastBoatHome }}>
      <Records />
    </Desk>
  ),
});
