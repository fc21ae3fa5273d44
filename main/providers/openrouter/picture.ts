/*
 * Orders one picture and returns its bytes with the cost that the answer reports. The answer is
 * read in two steps: image data given inline is used at once, otherwise the first address is
 * downloaded with the same context. An answer without an image, or a download that fails, ends as
 * an Uncertain carrying the cost.
 */
import { reasonOf } from "../../store/recordFiles.ts";
import type { Made, Media, PictureAsk, ProviderContext } from "../contracts.ts";
import { Uncertain } from "../failures.ts";
import { costOf, dataUri, type Fields, mediumIn, objects, text } from "../fields.ts";
import { saidIn } from "../scrub.ts";
import { fetchOutput, order } from "./access.ts";

const ANSWER_MS = 300_000;

export const imagePart = (media: Media) => ({
  type: "image_url",
  image_url: { url: dataUri(media) },
});

/**
 * Spreading `false` or `undefined` adds no key, so a parameter the model leaves out is absent from
 * the body, not null.
 */
const imageBody = ({ model, prompt, ratio, resolution, references }: PictureAsk): Fields => ({
  model: model.id,
  prompt,
  ...(!model.leavesOut?.includes("aspect_ratio") && { aspect_ratio: ratio }),
  ...(!model.leavesOut?.includes("resolution") && { resolution }),
  ...(model.quality && { quality: model.quality }),
  ...(references.length > 0 && { input_references: references.map(imagePart) }),
});

/** A picture that could not be made costs nothing. Without the service's own words a gateway may have failed. */
const isNotMade = ({ error }: Fields): boolean => Boolean(error);

export async function generateImage(ctx: ProviderContext, ask: PictureAsk): Promise<Made> {
  const answer = await order(ctx, "/images", imageBody(ask), ANSWER_MS, isNotMade);
  const costUsd = costOf(answer.usage);
  const images = objects(answer.data);
  const inline = images.map((image) => text(image.b64_json)).find(Boolean);
  if (inline !== undefined) return { data: mediumIn(inline), costUsd };
  const address = images.map((image) => text(image.url)).find(Boolean);
  if (address === undefined) {
    const none = "OpenRouter accepted the request but returned no image.";
    throw new Uncertain(none, costUsd, { said: saidIn(answer) });
  }
  // The picture is already made here, so a failed download must still tell its cost and keep its
  // cause.
  try {
    return { data: await fetchOutput(ctx, address), costUsd };
  } catch (cause) {
    const message = `OpenRouter made the image but it could not be downloaded: ${reasonOf(cause)}`;
    throw new Uncertain(message, costUsd, { cause });
  }
}
