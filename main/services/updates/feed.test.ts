/*
 * Tests the choice of update feed, the mode that follows from it, and whether the application lies
 * where it can be replaced. The mode tests pass plain values; the feed test needs a real folder,
 * because isGivenOut looks for a file on disk.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { FEED_URL } from "../../maker.ts";
import { createFakeShell } from "../../shell/fake.fixture.ts";
import { isMisplaced, type UpdateFeed, updateFeed, updateMode } from "./feed.ts";

const DEVELOPMENT = { env: {}, release: false, shell: createFakeShell() };

const KNOWN: UpdateFeed = {
  source: "production",
  url: "https://example.com/updates",
  ignored: false,
};

// The feed that is not known is also given as misplaced, yet answers "no-feed": updateMode looks
// at the feed before the place.
test.each<[string, UpdateFeed, boolean, string]>([
  ["a development build", updateFeed(DEVELOPMENT), false, "development"],
  ["a build that is no release", updateFeed({ ...DEVELOPMENT, release: true }), false, "local"],
  [
    "a feed that is not known yet",
    { ...KNOWN, url: "https://updates.mivo.invalid" },
    true,
    "no-feed",
  ],
  ["a release on its disk image", KNOWN, true, "misplaced"],
  ["a release in its place", KNOWN, false, "on"],
])("%s", (_, feed, misplaced, mode) => {
  expect(updateMode(feed, misplaced)).toBe(mode);
});

test("only what the maker gives out follows the maker's feed, and nothing one that the environment names", () => {
  const resourcesPath = mkdtempSync(join(tmpdir(), "mivo-resources-"));
  onTestFinished(() => rmSync(resourcesPath, { recursive: true }));
  // Empty, since only its presence is asked.
  writeFileSync(join(resourcesPath, "app-update.yml"), "");
  const env = { MIVO_UPDATE_FEED: "http://127.0.0.1:1" };
  const feed = (packaged: boolean, release: boolean) => {
    const shell = createFakeShell({ facts: { packaged }, paths: { resourcesPath } });
    return updateFeed({ env, release, shell });
  };
  // The resources are the same in all three, so the second is "local" only for not being packaged,
  // and the third "none" because release is asked first. The address from the environment sets
  // ignored and nothing else.
  expect([feed(true, true), feed(false, true), feed(true, false)]).toEqual([
    { source: "production", url: FEED_URL, ignored: true },
    { source: "local", url: null, ignored: true },
    { source: "none", url: null, ignored: true },
  ]);
});

const CONTENTS = "Mivo.app/Contents/MacOS/Mivo";

// The last row may write to its folder and is misplaced all the same, by the AppTranslocation in
// its path.
test.each([
  ["/Applications", true, false],
  ["/Volumes/Mivo", false, true],
  ["/private/var/folders/x/AppTranslocation/1F/d", true, true],
])("an application in %s", (folder, writable, misplaced) => {
  const shell = createFakeShell({
    facts: { packaged: true },
    paths: { executable: `${folder}/${CONTENTS}` },
  });
  // Says yes to the exact folder only. Three steps up from the executable is Mivo.app, and its
  // parent, such as /Applications, is what must be asked about.
  const mayWrite = (asked: string) => asked === folder && writable;
  expect(isMisplaced(shell, KNOWN, mayWrite)).toBe(misplaced);
});
