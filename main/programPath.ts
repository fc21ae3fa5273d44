import { join } from "node:path";

export interface ProgramPlaces {
  packaged: boolean;
  appPath: string;
  resourcesPath: string;
}

/** Where a program that ships beside the application lies. */
export const programPath = (name: string, places: ProgramPlaces): string =>
  join(places.packaged ? places.resourcesPath : join(places.appPath, "resources"), "bin", name);
