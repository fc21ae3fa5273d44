/** What an episode's export writes beside each other, as the creator ticked it. */
export interface ExportChoices {
  mp4: boolean;
  srt: boolean;
  thumbnail: boolean;
  editor: boolean;
  post: boolean;
}

export interface ExportedEpisode {
  /** How many files, copies of media included. */
  written: number;
  folder: string;
  /** In the order in which they were written. */
  parts: (keyof ExportChoices)[];
  /** How many media files were copied for the editor. */
  media: number;
}

/** The words that go with a post also say that models made it: they leave with every picture and sound. */
export const carriesPost = ({ mp4, thumbnail, editor }: ExportChoices): boolean =>
  mp4 || thumbnail || editor;

interface ExportedFile {
  part: keyof ExportChoices;
  name: string;
}

/** What the choices ask for, in the order in which it is written. */
export function exportFiles(choices: ExportChoices): ExportedFile[] {
  const files: ExportedFile[] = [
    { part: "mp4", name: "episode.mp4" },
    { part: "srt", name: "episode.srt" },
    { part: "thumbnail", name: "thumbnail.jpg" },
    { part: "editor", name: "episode.fcpxml" },
    { part: "post", name: "post.txt" },
  ];
  const asked = { ...choices, post: choices.post || carriesPost(choices) };
  return files.filter(({ part }) => asked[part]);
}
