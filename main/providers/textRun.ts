import type { TokenCounts } from "../../shared/records.ts";

/** What a writer run says to a text model and hears from it, whatever the provider's wire. */

/** `data` is base64. */
export interface PicturePart {
  type: "image";
  mediaType: string;
  data: string;
}

export type MessagePart = { type: "text"; text: string } | PicturePart;

export interface Message {
  role: "system" | "user";
  content: string | readonly MessagePart[];
}

/** For a model that takes nothing else. */
export interface TextMessage extends Message {
  content: string;
}

export const hasPicture = ({ content }: Message): boolean =>
  typeof content !== "string" && content.some((part) => part.type === "image");

export interface TextRun {
  text: string;
  /** Only ever what the provider reported, in USD. */
  costUsd?: number | undefined;
  /** The model that answered. */
  model?: string | undefined;
  tokens: { [count in keyof TokenCounts]?: number | undefined };
  /** The answer stopped at its output cap. */
  cappedAtMax?: true;
  /** A filter ended the answer. */
  refused?: true;
}

/** What a run hears while the answer arrives. */
export interface TextListener {
  onToken(text: string): void;
  /** The model reasons before it writes. */
  onThinking?(): void;
}
