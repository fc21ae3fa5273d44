import { join } from "node:path";
import { modelRef } from "../../shared/catalog/names.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import { now, PRIVATE, writeWhole } from "../store/recordFiles.ts";
import { cachedIn } from "./cachedCatalog.ts";
import { composed, onOpenRouter, overlaid, STARTING_CATALOG } from "./catalogLists.ts";
import type { Endpoints } from "./hosts.ts";
import {
  imageCatalog,
  musicCatalog,
  speechCatalog,
  videoCatalog,
} from "./openrouter/mediaCatalog.ts";
import { textCatalog } from "./openrouter/textCatalog.ts";
import { createWriterRates, isFresh, type Writer } from "./writerRates.ts";

/** Every model that the desk offers, at today's price. OpenRouter's lists are kept in the profile for half a day. */

export interface CatalogCache {
  get(): Catalog;
  /** Never fails: without a network the last lists stand. */
  load(force?: boolean): Promise<Catalog>;
  /** Reads what the providers of these writers charge, where that is missing or old. */
  readPrices(keys: readonly string[]): Promise<void>;
}

/** Written before the prices of a writer's providers were read. */
const predatesProviders = ({ text }: Catalog): boolean =>
  text.some((model) => onOpenRouter(model) && model.pricedBy === undefined);

const isStale = (catalog: Catalog): boolean =>
  catalog.offline === true ||
  !isFresh(catalog.fetchedAt) ||
  predatesProviders(catalog) ||
  !(catalog.textOnly && catalog.videoRead && catalog.audioRead);

export function createCatalog(
  dataDir: string,
  endpoints: Endpoints,
  /** Told when prices of writers are new. */
  changed: () => void,
  /** Whether the creator sees providers that are still on trial. */
  previews: () => boolean = () => false,
  /** The keys of the models that were billed above their price. */
  broken: () => ReadonlySet<string> = () => new Set(),
): CatalogCache {
  const file = join(dataDir, "catalog.json");
  const api = endpoints.openrouter;
  const rates = createWriterRates(join(dataDir, "text-providers.json"), api);
  let current = cachedIn(file) ?? STARTING_CATALOG;
  let refreshing: Promise<void> | undefined;

  async function fetchLists(): Promise<void> {
    try {
      const [image, video, text, voice, music] = await Promise.all([
        imageCatalog(api, current.image),
        videoCatalog(api),
        textCatalog(api),
        speechCatalog(api).catch(() => undefined),
        musicCatalog(api).catch(() => undefined),
      ]);
      const lists = {
        ...{ image, video, text },
        voice: voice ?? current.voice.filter(onOpenRouter),
        music: music ?? current.music,
      };
      current = composed(lists, now());
      // The next look asks again.
      if (!voice || !music) delete current.audioRead;
      writeWhole(file, JSON.stringify(current), PRIVATE);
    } catch {
      current = { ...current, offline: true };
    } finally {
      refreshing = undefined;
    }
  }

  function refresh(): Promise<void> {
    refreshing ??= fetchLists();
    return refreshing;
  }

  const get = (): Catalog =>
    overlaid(current, { ratesOf: rates.of, previews: previews(), held: broken() });

  const writerOf = (key: string): Writer =>
    current.text.find((model) => model.key === key) ?? { key, id: modelRef(key).model };

  return {
    get,

    async load(force = false) {
      if (force || isStale(current)) await refresh();
      return get();
    },

    async readPrices(keys) {
      const asked = [...new Set(keys)].filter((key) => modelRef(key).provider === "openrouter");
      if (asked.length === 0) return;
      const outdated = predatesProviders(current);
      if (outdated) await refresh();
      const renewed = outdated && !predatesProviders(current);
      const read = await rates.read(asked.map(writerOf));
      if (read || renewed) changed();
    },
  };
}
