import type { PictureSize } from "../types.ts";

/** The little of the DOM that works on pictures. */
interface Bitmap extends PictureSize {
  close(): void;
}
interface PicturePage {
  fetch(url: string): Promise<{ blob(): Promise<unknown> }>;
  createImageBitmap(
    source: unknown,
    options?: { resizeWidth: number; resizeHeight: number; resizeQuality: "high" },
  ): Promise<Bitmap>;
  readonly document: { createElement(tag: "canvas"): Canvas };
}
interface Canvas {
  width: number;
  height: number;
  getContext(kind: "2d"): { drawImage(bitmap: Bitmap, x: number, y: number): void };
  toDataURL(type: "image/jpeg", quality: number): string;
}

export interface JpegBounds {
  readonly longestSide: number;
  /** From 0 to 1. */
  readonly quality: number;
}

export interface Decoded extends PictureSize {
  /** The picture within the bounds, in base64, where some were given. */
  readonly jpeg: string | null;
}

/**
 * Decodes a picture with the browser's own decoders.
 *
 * It is sent to the page as text, so it refers to nothing outside itself.
 */
export async function pictureProgram(
  page: PicturePage,
  url: string,
  bounds: JpegBounds | null,
): Promise<Decoded> {
  const response = await page.fetch(url);
  const whole = await page.createImageBitmap(await response.blob());
  const { width, height } = whole;
  if (!bounds) {
    whole.close();
    return { width, height, jpeg: null };
  }
  const scale = Math.min(1, bounds.longestSide / Math.max(width, height));
  const small = await page.createImageBitmap(whole, {
    resizeWidth: Math.max(1, Math.round(width * scale)),
    resizeHeight: Math.max(1, Math.round(height * scale)),
    resizeQuality: "high",
  });
  const canvas = page.document.createElement("canvas");
  canvas.width = small.width;
  canvas.height = small.height;
  canvas.getContext("2d").drawImage(small, 0, 0);
  // At once: encoding in the background waits a second for a page that is not shown.
  const [, jpeg = ""] = canvas.toDataURL("image/jpeg", bounds.quality).split(",");
  return { width, height, jpeg };
}
