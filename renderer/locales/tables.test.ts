/*
 * Runs one shared set of table tests over each pair of English and French tables, so both pairs
 * are held to the same rules.
 */
import { describe } from "vitest";
import { testTables } from "../../shared/tables.fixture.ts";
import { en, film } from "./en.ts";
import { film as filmInFrench, fr } from "./fr.ts";

describe("the window's string tables", () => testTables(en, fr));
// The film wording is a table of its own beside the main one, so it needs its own run.
describe("what a film is told otherwise", () => testTables(film, filmInFrench));
