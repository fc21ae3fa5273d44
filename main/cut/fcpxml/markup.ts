/** Writes XML, on which no title and no file name can break out of its attribute. */

export type Attributes = Readonly<Record<string, string | number>>;

/** Characters that an XML document may not hold, not even escaped. */
const UNWRITABLE = /[^\t\n\r\u{20}-\u{FFFD}\u{10000}-\u{10FFFF}]/gu;
const ENTITIES: Readonly<Record<string, string>> = {
  "&": "&amp;",
  "<": "&lt;",
  ">": "&gt;",
  '"': "&quot;",
  "'": "&apos;",
};

const xml = (text: string): string =>
  text.replace(UNWRITABLE, "").replace(/[&<>"']/g, (character) => ENTITIES[character] ?? "");

const opening = (tag: string, attributes: Attributes): string =>
  Object.entries(attributes).reduce(
    (markup, [name, value]) => `${markup} ${name}="${xml(String(value))}"`,
    `<${tag}`,
  );

export const start = (tag: string, attributes: Attributes): string =>
  `${opening(tag, attributes)}>`;
export const empty = (tag: string, attributes: Attributes): string =>
  `${opening(tag, attributes)}/>`;
export const element = (tag: string, attributes: Attributes, content: string): string =>
  `${start(tag, attributes)}${content}</${tag}>`;
