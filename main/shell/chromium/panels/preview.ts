/** The picture of the file that is chosen now, read one at a time however fast the choice moves on. */
export interface Preview {
  /** The file to show, or null for none. */
  show(file: string | null): void;
  /** The picture that is ready, as a JPEG in base64. */
  picture(): string | null;
}

export function createPreview(
  read: (file: string) => Promise<Uint8Array | null>,
  changed: () => void,
): Preview {
  let wanted: string | null = null;
  let shown: { readonly file: string | null; readonly picture: string | null } | null = null;
  let isReading = false;

  async function catchUp(): Promise<void> {
    if (isReading) return;
    isReading = true;
    while (shown?.file !== wanted) {
      const file = wanted;
      const jpeg = file === null ? null : await read(file).catch(() => null);
      shown = { file, picture: jpeg && Buffer.from(jpeg).toString("base64") };
      changed();
    }
    isReading = false;
  }

  return {
    show(file) {
      wanted = file;
      void catchUp();
    },
    picture: () => (shown?.file === wanted ? shown.picture : null),
  };
}
