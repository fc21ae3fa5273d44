/*
 * Turns POST, GET and DELETE on one address into keeping, answering and removing a note in the
 * desk's shared notes. Choosing a route does no work yet: that waits in a closure until `answer`
 * is called. A note has to be posted before it can be read or removed, and both of those go
 * through the same check of its secret.
 */
import { createHash } from "node:crypto";
import {
  type Asked,
  type Desk,
  type Fields,
  fields,
  Refused,
  type Reply,
  type Service,
  text,
} from "./exchange.ts";

/** The maker's feedback service. It answers each note the first time that it is asked about it. */

const ADDRESS = "/v1/feedback";

/** A note belongs to whoever knows its secret. */
function owned(id: string, { headers }: Asked, { notes }: Desk): Fields {
  const note = notes.get(id);
  if (!note) throw new Refused(404, "No such note.");
  // The note carries a SHA-256 in hex and the caller sends the secret in base64url, so the decoded
  // bytes are hashed before the two are compared.
  const secret = Buffer.from(text(headers.authorization).replace("Bearer ", ""), "base64url");
  const hash = createHash("sha256").update(secret).digest("hex");
  if (hash !== note.secretHash) throw new Refused(401, "Not your note.");
  return note;
}

/** One that comes again is kept once. */
function keep({ body }: Asked, { notes }: Desk): Reply {
  const note = fields(body);
  const id = text(note.id);
  if (!/^[0-9A-Z]{26}$/.test(id) || text(note.text) === "") throw new Refused(400, "No note.");
  // A repeat leaves the first text and time untouched and still gets a 201, so a sender whose
  // answer was lost can post again.
  if (!notes.has(id)) notes.set(id, { ...note, at: new Date().toISOString() });
  return { json: { id, status: "received" }, status: 201 };
}

function answered(id: string, asked: Asked, desk: Desk): Reply {
  const { at } = owned(id, asked, desk);
  const reply = { text: "Thank you. This is the stand-in: nobody has read your note.", at };
  return { json: { id, status: "answered", reply } };
}

function removed(id: string, asked: Asked, desk: Desk): Reply {
  owned(id, asked, desk);
  desk.notes.delete(id);
  return { json: {} };
}

export const feedback: Service = (asked, desk) => {
  const { method, path } = asked;
  if (method === "POST" && path === ADDRESS) {
    return { operation: "note", answer: () => keep(asked, desk) };
  }
  if (!path.startsWith(`${ADDRESS}/`)) return undefined;
  const id = path.slice(ADDRESS.length + 1);
  switch (method) {
    case "GET":
      return { operation: "answer", answer: () => answered(id, asked, desk) };
    case "DELETE":
      return { operation: "removal", answer: () => removed(id, asked, desk) };
    default:
      return undefined;
  }
};
