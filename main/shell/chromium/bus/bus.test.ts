/*
 * Plays the bus's side of the line over a real local socket and checks how calls, signals and
 * addresses behave. `connected` takes a client through sign-in and its first call and hands back
 * both ends; the tests then write hand-built messages to the client or cut the line. That first
 * call uses up serial 1, so a test's own calls count from 2.
 */
import { once } from "node:events";
import { mkdtempSync } from "node:fs";
import { createServer, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { busAddress, connectBus, onBus } from "./bus.ts";
import { type BusValue, encode, Variant } from "./marshal.ts";

function message(type: number, fields: [number, Variant][], signature: string, body: BusValue[]) {
  const content = encode(signature, body);
  const all = [...fields, [8, new Variant("g", signature)] as const];
  const header = encode("yyyyuua(yv)", [108, type, 0, 1, content.length, 1, all]);
  return Buffer.concat([header, Buffer.alloc(-header.length & 7), content]);
}

const answer = (to: number, ...words: string[]) =>
  message(2, [[5, new Variant("u", to)]], "s".repeat(words.length), words);

async function connected() {
  const path = join(mkdtempSync(join(tmpdir(), "mivo-bus-")), "bus");
  const server = createServer().listen(path);
  // Not awaited yet: the client can only finish once the lines below have answered it.
  const greeting = connectBus(path);
  const [socket]: Socket[] = await once(server, "connection");
  if (!socket) throw new Error("Nobody came.");
  await once(socket, "data");
  socket.write("OK 1234\r\n");
  await once(socket, "data");
  // The client goes from BEGIN to Hello without a pause, so it waits for answer 1 by now, even if
  // only BEGIN has arrived.
  socket.write(answer(1, ":1.5"));
  server.close();
  return { bus: await greeting, socket };
}

test("answers find their calls, however the bytes arrive", async () => {
  const { bus, socket } = await connected();
  const calls = ["First", "Second", "Third"].map((member) => bus.call(onBus(member)));
  // Gathered before anything is sent, so that the refusal finds a handler and is not reported as
  // an unhandled rejection.
  const ends = Promise.allSettled(calls);
  const refusal = message(3, [[5, new Variant("u", 4)]], "s", ["Not here"]);
  const bytes = Buffer.concat([answer(3, "two", "é"), answer(2, "one"), refusal]);
  // The three messages take 47, 40 and 45 bytes, so the cuts at 37, 74 and 111 fall inside them:
  // the first in a body, the others in headers.
  for (let at = 0; at < bytes.length; at += 37) {
    socket.write(bytes.subarray(at, at + 37));
    await new Promise(setImmediate);
  }
  expect(await ends).toEqual([
    { status: "fulfilled", value: ["one"] },
    { status: "fulfilled", value: ["two", "é"] },
    { status: "rejected", reason: new Error("Not here") },
  ]);
  bus.close();
});

test("a bus that goes away leaves nobody waiting", async () => {
  const { bus, socket } = await connected();
  const waiting = [bus.call(onBus("Hello")), bus.signal("/prompt", "Completed")];
  socket.destroy();
  const ends = await Promise.allSettled(waiting);
  expect(ends.map(({ status }) => status)).toEqual(["rejected", "rejected"]);
});

test.each([
  [{ DBUS_SESSION_BUS_ADDRESS: "unix:path=/run/user/1/my%20bus,guid=ab" }, "/run/user/1/my bus"],
  [{ DBUS_SESSION_BUS_ADDRESS: "tcp:host=a;unix:guid=ab,abstract=/tmp/x" }, "\0/tmp/x"],
  [{ XDG_RUNTIME_DIR: "/run/user/1" }, "/run/user/1/bus"],
  [{}, null],
])("the bus of %j", (env, address) => {
  expect(busAddress(env)).toBe(address);
});
