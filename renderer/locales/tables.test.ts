import { describe } from "vitest";
import { testTables } from "../../shared/tables.fixture.ts";
import { en } from "./en.ts";
import { fr } from "./fr.ts";

describe("the window's string tables", () => testTables(en, fr));
