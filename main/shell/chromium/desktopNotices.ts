/** Notifications by the desktop's own service, in the application's name. */
import { type Bus, busAddress, connectBus, onBus, type Target } from "./bus/bus.ts";
import { Variant } from "./bus/marshal.ts";

const PATH = "/org/freedesktop/Notifications";
const on = (member: string): Target => ({
  destination: "org.freedesktop.Notifications",
  path: PATH,
  interface: "org.freedesktop.Notifications",
  member,
});
/** The action that a click on the notification itself stands for. */
const CLICK = "default";

export interface DesktopNotices {
  /** Rejects where the desktop shows none. */
  show(title: string, body: string, onClick: () => void): Promise<void>;
}

export function createDesktopNotices(name: () => string, env: NodeJS.ProcessEnv): DesktopNotices {
  const clicks = new Map<number, () => void>();
  // The promise and not its result, so that notices shown at the same time share one connection.
  // Null makes the next `show` connect.
  let service: Promise<{ readonly bus: Bus; readonly markup: boolean }> | null = null;

  async function connect() {
    const bus = await connectBus(busAddress(env) ?? "");
    const [abilities] = await bus.call(on("GetCapabilities"));
    // The bus passes such signals only to those that asked for them, so this comes before
    // `listen`.
    await bus.call(onBus("AddMatch"), "s", [`type='signal',path='${PATH}',member='ActionInvoked'`]);
    void listen(bus);
    return { bus, markup: Array.isArray(abilities) && abilities.includes("body-markup") };
  }

  async function listen(bus: Bus): Promise<void> {
    try {
      for (;;) {
        // A notice offers a single action, so the signal's second value is not looked at. Its
        // handler is dropped after the first click.
        const [id] = await bus.signal(PATH, "ActionInvoked");
        clicks.get(Number(id))?.();
        clicks.delete(Number(id));
      }
    } catch {
      // The bus has closed: the next notification looks for it again.
      service = null;
    }
  }

  return {
    async show(title, body, onClick) {
      service ??= connect();
      // A failed connection is forgotten, so that the next notice tries afresh, while this one's
      // caller gets the error.
      const { bus, markup } = await service.catch((error: unknown) => {
        service = null;
        throw error;
      });
      // Where the service reads markup, the signs with a meaning in it go as character references,
      // "<" by its number 60.
      const text = markup ? body.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`) : body;
      const hints = [["desktop-entry", new Variant("s", name().toLowerCase())]];
      const notice = [name(), 0, "", title, text, [CLICK, ""], hints, -1];
      const [id] = await bus.call(on("Notify"), "susssasa{sv}i", notice);
      // The service picks the number, so the handler can only be stored after its answer.
      clicks.set(Number(id), onClick);
    },
  };
}
