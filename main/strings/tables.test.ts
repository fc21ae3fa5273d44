/*
 * Runs the shared table checks on the English and French tables.
 */
import { describe } from "vitest";
import { testTables } from "../../shared/tables.fixture.ts";
import { enMain } from "./en.ts";
import { frMain } from "./fr.ts";

describe("the main process's string tables", () => testTables(enMain, frMain));
