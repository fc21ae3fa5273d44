/** The desktop's own key ring (the Secret Service), which keeps one master key for Mivo. */
import { type Bus, busAddress, connectBus, onBus, type Target } from "./bus/bus.ts";
import { type BusValue, Variant } from "./bus/marshal.ts";

const SERVICE = "org.freedesktop.secrets";
const ROOT = "/org/freedesktop/secrets";
/** An object path that stands for none. */
const NONE = "/";
const ATTRIBUTES: BusValue = [
  ["application", "mivo"],
  ["purpose", "master-key"],
];

const on = (path: string, kind: string, member: string): Target => ({
  destination: SERVICE,
  path,
  interface: `org.freedesktop.Secret.${kind}`,
  member,
});

/** The key that is kept, or one just drawn and kept; null where no key ring opens. */
export async function masterKey(
  env: NodeJS.ProcessEnv,
  draw: () => Uint8Array,
): Promise<Uint8Array | null> {
  const address = busAddress(env);
  if (address === null) return null;
  let bus: Bus | null = null;
  try {
    bus = await connectBus(address);
    return await readKey(bus, draw);
  } catch {
    // No bus, no key ring on it, or a person who keeps it locked.
    return null;
  } finally {
    bus?.close();
  }
}

export async function readKey(bus: Bus, draw: () => Uint8Array): Promise<Uint8Array | null> {
  const session = await openSession(bus);
  const found = await bus.call(on(ROOT, "Service", "SearchItems"), "a{ss}", [ATTRIBUTES]);
  const [item] = found.flatMap(paths);
  if (item === undefined) {
    const key = draw();
    await keep(bus, session, key);
    return key;
  }
  await unlock(bus, item);
  const [secret] = await bus.call(on(item, "Item", "GetSecret"), "o", [session]);
  const value = Array.isArray(secret) ? secret[2] : null;
  return value instanceof Uint8Array ? value : null;
}

/** The bus is a socket of this user alone, so the key crosses it as it is. */
async function openSession(bus: Bus): Promise<string> {
  const plain = ["plain", new Variant("s", "")];
  const [, session] = await bus.call(on(ROOT, "Service", "OpenSession"), "sv", plain);
  return String(session);
}

async function keep(bus: Bus, session: string, key: Uint8Array): Promise<void> {
  const collection = await defaultCollection(bus);
  await unlock(bus, collection);
  const [item, prompt] = await bus.call(
    on(collection, "Collection", "CreateItem"),
    "a{sv}(oayays)b",
    [
      [
        ["org.freedesktop.Secret.Item.Label", new Variant("s", "Mivo")],
        ["org.freedesktop.Secret.Item.Attributes", new Variant("a{ss}", ATTRIBUTES)],
      ],
      [session, new Uint8Array(), key, "application/octet-stream"],
      false,
    ],
  );
  if (item === NONE) await ask(bus, String(prompt));
}

async function defaultCollection(bus: Bus): Promise<string> {
  const [collection] = await bus.call(on(ROOT, "Service", "ReadAlias"), "s", ["default"]);
  if (collection !== NONE) return String(collection);
  const label = [["org.freedesktop.Secret.Collection.Label", new Variant("s", "Default")]];
  const [made, prompt] = await bus.call(on(ROOT, "Service", "CreateCollection"), "a{sv}s", [
    label,
    "default",
  ]);
  return made === NONE ? ask(bus, String(prompt)) : String(made);
}

async function unlock(bus: Bus, path: string): Promise<void> {
  const [, prompt] = await bus.call(on(ROOT, "Service", "Unlock"), "ao", [[path]]);
  if (prompt !== NONE) await ask(bus, String(prompt));
}

/** Lets the key ring ask the person, for as long as that takes. */
async function ask(bus: Bus, prompt: string): Promise<string> {
  await bus.call(onBus("AddMatch"), "s", [`type='signal',path='${prompt}'`]);
  const [[dismissed, result]] = await Promise.all([
    bus.signal(prompt, "Completed"),
    bus.call(on(prompt, "Prompt", "Prompt"), "s", [""]),
  ]);
  if (dismissed) throw new Error("The key ring stays locked.");
  return result instanceof Variant ? String(result.value) : NONE;
}

const paths = (value: BusValue): string[] => (Array.isArray(value) ? value.map(String) : []);
