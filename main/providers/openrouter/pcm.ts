/** Some models speak in bare samples of 16 bits, and tell in the answer's type what they are: no player knows them. */

const HEADER = 44;
const SAMPLE = 2;

/** The samples as a WAV file. `type`: "audio/pcm;rate=24000;channels=1". */
export function wavOf(samples: Uint8Array, type: string): Uint8Array {
  const told = (name: string, usual: number, most: number): number => {
    const [, value] = new RegExp(`\\b${name}=(\\d+)`, "i").exec(type) ?? [];
    return Number(value) >= 1 && Number(value) <= most ? Number(value) : usual;
  };
  const channels = told("channels", 1, 8);
  const rate = told("rate", 24_000, 192_000);
  const frame = channels * SAMPLE;

  const header = Buffer.alloc(HEADER);
  header.write("RIFF", 0);
  header.writeUInt32LE(HEADER - 8 + samples.length, 4);
  header.write("WAVEfmt ", 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(channels, 22);
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate * frame, 28);
  header.writeUInt16LE(frame, 32);
  header.writeUInt16LE(8 * SAMPLE, 34);
  header.write("data", 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]);
}
