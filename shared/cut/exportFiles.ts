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

export function exportFiles(choices: ExportChoices): string[] {
  const files: [name: string, asked: boolean][] = [
    ["episode.mp4", choices.mp4],
    ["episode.srt", choices.srt],
    ["thumbnail.jpg", choices.thumbnail],
    ["episode.fcpxml", choices.editor],
    ["post.txt", choices.post || carriesPost(choices)],
  ];
  return files.filter(([, asked]) => asked).map(([name]) => name);
}
