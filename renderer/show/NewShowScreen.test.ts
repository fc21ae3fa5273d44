/*
 * Plays a creator who fills in the screen for a new show, and checks the bridge calls that follow:
 * the price, the making of the folder and the writing. `desk` stands in for the bridge, so a test
 * can hold an answer back, let it fail or open another project in the middle. Much of it is about
 * order and repetition: nothing is made too early or twice, and the creator's own words survive
 * examples and other screens.
 */
import type { Locator } from "playwright-core";
import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import newShow from "./NewShowScreen.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

/**
 * A plain string matches any part of a name, in any case, so "Write it" also finds the button with
 * its price. That is why "Back" is asked for with a pattern for the whole name: it is part of
 * other names too.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name }).click();
const idea = (page: Page) => page.getByRole("textbox", { name: "What’s it about?" });
/**
 * The function runs inside the page and can't see variables from here, so the method's name is
 * passed as an argument.
 */
const asked = (page: Page, method: "createShow" | "write" | "quoteWrite") =>
  page.evaluate((name) => desk.asked(name), method);

test("the show is made as it was chosen once an account is connected, and written at the price shown", async () => {
  const page = await draw(newShow, "first");
  // Too few words: the press leads to where they are missing. While its price is read, it does nothing.
  await page.getByRole("button", { name: /Write it.*up to/ }).press("Enter");
  await page.getByRole("alert").getByText("Say what it’s about first").waitFor();
  // Typed without a click on the field: the words arrive because the failed press has moved the
  // focus there. The alert goes as soon as there are enough.
  await page.keyboard.type("Three raccoons run a diner");
  expect(await page.getByRole("alert").getByText("Say what").count()).toBe(0);

  await page.getByRole("radio", { name: "Series" }).press("Enter");
  await page.getByRole("radio", { name: "Webisode" }).click();
  await page.getByRole("radio", { name: "Noir" }).click();
  await press(page, "Longer");
  await press(page, "Fewer episodes");
  await press(page, "Language of the lines");
  await page.getByRole("menuitemradio", { name: "Japanese" }).click();
  await press(page, "Write it");
  await page.getByRole("dialog", { name: "your own AI account" }).waitFor();
  // Without an account the press opens the dialog, and no folder is made yet.
  expect(await asked(page, "createShow")).toEqual([]);
  await page.evaluate(() => {
    const [account] = desk.mivo.boot.providers;
    // Once the account is connected the show is made without another press, from the choices as
    // they stood.
    if (account) desk.tell("onProviders", [{ ...account, connected: true, origin: "oauth" }]);
  });
  await page.getByRole("heading", { name: "Untitled" }).waitFor();
  expect(await asked(page, "createShow")).toEqual([
    [
      {
        format: "series",
        crew: "webisode",
        style: "noir",
        language: "ja",
        idea: "Three raccoons run a diner",
        targetSec: 330,
        seasonSize: 7,
      },
    ],
  ]);
  // The plan of the show is written before its first episode. Both requests carry the price and
  // the basis that were quoted.
  await expect
    .poll(() => asked(page, "write"))
    .toEqual([
      [{ what: "show" }, 0.07, "1"],
      [{ what: "episode", n: 1 }, 0.07, "1"],
    ]);
});

test("another crew leaves the style and the length that were chosen", async () => {
  const page = await draw(newShow, "film");
  await press(page, "Longer");
  await page.getByRole("radio", { name: "Noir" }).click();
  await page.getByRole("radio", { name: "Bedtime story" }).click();
  // The style is checked on its radio and the length in its group, after the crew has changed.
  await page.getByRole("radio", { name: "Noir", checked: true }).waitFor();
  await page.getByRole("group", { name: "Length of the film" }).getByText("2 min 30 s").waitFor();
});

test("the field for a script is in view as a whole, with the way back to an idea", async () => {
  const page = await draw(newShow, "film");
  // What the foot says of the price takes room from the page.
  await page.getByText("could not read the price").waitFor();
  await press(page, "Paste a script instead");
  const bottomOf = (one: Locator) =>
    one.evaluate((element) => element.getBoundingClientRect().bottom);
  const back = page.getByRole("button", { name: "Write an idea instead" });
  // Both edges are measured in the window, so the button has to end within the visible page and
  // not somewhere below the scroll.
  expect(await bottomOf(back)).toBeLessThanOrEqual(await bottomOf(page.locator("main")));
});

test("the field for an idea is as high as its lines, and doesn't scroll", async () => {
  const page = await draw(newShow, "first");
  // From 235 to 423 characters, so that the text breaks into different numbers of lines.
  for (const sentences of [5, 6, 7, 8, 9]) {
    await idea(page).fill("Three raccoons run a failing late-night diner. ".repeat(sentences));
    // The difference is what the field hides of its content. At 0 nothing is cut off.
    expect(await idea(page).evaluate((field) => field.scrollHeight - field.clientHeight)).toBe(0);
  }
});

test("a script keeps its lines, whatever its word processor ends them with", async () => {
  const page = await draw(newShow, "first");
  await press(page, "Paste a script instead");
  const script = page.getByRole("textbox", { name: "Your script" });
  await script.fill("Before. After.");
  await script.press("Home");
  // Eight steps put the caret between the two sentences, so the paste has to land there and not at
  // the end.
  for (let i = 0; i < "Before. ".length; i++) await script.press("ArrowRight");
  await script.evaluate((field) => {
    const clipboardData = new DataTransfer();
    // Vertical tab, line separator and form feed each have to become a line break. The tab, the
    // double space, the tags and the entity are plain text here and stay as they are.
    clipboardData.setData("text/plain", "MIRA\v\t(low)\u2028Who  <b>is</b> there &amp; why?\f");
    // A browser inserts nothing for a paste event made by a script, so the text that appears comes
    // from the screen's own handler.
    field.dispatchEvent(
      new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }),
    );
  });
  expect(await script.inputValue()).toBe(
    "Before. MIRA\n\t(low)\nWho  <b>is</b> there &amp; why?\nAfter.",
  );
  // Counted by the gaps between them: the two words that were there and seven from the paste, with
  // "(low)" and "&amp;" as one each.
  await page.getByText("9 words").waitFor();
  // One undo takes back the whole paste and leaves the words around it.
  await script.press("ControlOrMeta+z");
  await expect.poll(() => script.inputValue()).toBe("Before. After.");
});

test("no show is made once another folder is open, also after the account is connected", async () => {
  const page = await draw(newShow, "first");
  await idea(page).fill("Three raccoons run a diner");
  await press(page, "Write it");
  const sheet = page.getByRole("dialog", { name: "your own AI account" });
  await sheet.waitFor();
  // Calls the answer itself, not the bridge, to get a project to open. It therefore doesn't count
  // as a `createShow` that was asked for.
  await page.evaluate(`(() => {
    const form = { format: "film", crew: "film", style: "noir", language: "en", idea: "Salt", targetSec: 300 };
    desk.tell("onProject", desk.answers.createShow(form));
  })()`);
  await page.locator("[data-show-shell]").waitFor();
  // The account arrives after the other show has opened. The press that was waiting for it must be
  // dropped, or it would make a folder nobody expects any more.
  await page.evaluate(() => {
    const [account] = desk.mivo.boot.providers;
    if (account) desk.tell("onProviders", [{ ...account, connected: true, origin: "oauth" }]);
  });
  await sheet.waitFor({ state: "detached" });
  expect(await asked(page, "createShow")).toEqual([]);
});

test("the creator's words come back from behind an example, and from another screen", async () => {
  const page = await draw(newShow, "full");
  const own = await idea(page).inputValue();
  await press(page, "The wedding");
  // A second example on top of the first: what is kept must be the creator's text and not the
  // first example.
  await press(page, "The intern");
  await expect.poll(() => idea(page).inputValue()).toMatch(/^The new intern/);
  await press(page, /^Back$/);
  await press(page, "New show");
  await press(page, "Bring back your words");
  await expect.poll(() => idea(page).inputValue()).toBe(own);

  await press(page, "The wedding");
  // Going to the script and back to the idea with an example in the field. After that the
  // creator's words are there on return without being asked for, and so is the style.
  await press(page, "Paste a script instead");
  await press(page, "Write an idea instead");
  await press(page, /^Back$/);
  await press(page, "New show");
  await expect.poll(() => idea(page).inputValue()).toBe(own);
  await expect
    .poll(() => page.getByRole("radio", { checked: true, name: "Painted" }).count())
    .toBe(1);
});

test("an Undo in one text takes nothing from another", async () => {
  const page = await draw(newShow, "first");
  // Typed key by key, as a person would, to give the field something to undo.
  await idea(page).pressSequentially("A ferry");
  await page.getByRole("textbox", { name: /look/ }).press("ControlOrMeta+Z");
  expect(await idea(page).inputValue()).toBe("A ferry");
  await idea(page).press("ControlOrMeta+Z");
  // How much one undo takes away is left open, so the test asks just for a change.
  expect(await idea(page).inputValue()).not.toBe("A ferry");
});

test("the creator's words wait behind an example, also while that is changed and written", async () => {
  const page = await draw(newShow, "full");
  const own = await idea(page).inputValue();
  await press(page, "The wedding");
  await idea(page).press("End");
  // The example is now partly the creator's own and is what gets made. The words from before it
  // still have to be there for the next show.
  await idea(page).pressSequentially(" In fog.");
  await press(page, /^Write it/);
  await expect.poll(() => asked(page, "createShow")).toHaveLength(1);
  await press(page, "Back to your shows");
  await press(page, "New show");
  await expect.poll(() => idea(page).inputValue()).toBe(own);
});

test("a price that could not be read is asked again before anything is made, and a show is made once", async () => {
  const page = await draw(newShow, "film");
  await page.getByText("could not read the price").waitFor();
  await page.evaluate(() => {
    // From here on the price can be read. The first press fetches it, and the button then says
    // $0.10, twice the 0.05 for one piece of writing.
    desk.answers.quoteWrite = () => ({ usd: 0.05, model: "a/b", modelLabel: "Writer" });
  });
  await press(page, "Write it");
  // The double click presses twice in a row, and the single `createShow` below shows that the
  // second press does nothing.
  await page.getByRole("button", { name: /Write it.*up to \$0\.10/ }).dblclick();
  await page.getByRole("heading", { name: "Untitled" }).waitFor();
  await expect.poll(() => asked(page, "createShow")).toHaveLength(1);
});

test("a show whose folder is still being made is not made again by coming back", async () => {
  const page = await draw(newShow, "full");
  await page.evaluate(() => {
    // Never settles, so the folder stays in the making until the end of the test.
    desk.answers.createShow = () => new Promise(() => {});
  });
  await press(page, /Write it.*up to/);
  await page.getByText("Making its folder…").waitFor();
  await press(page, /^Back$/);
  await press(page, "New show");
  // The screen was left and opened again, so the fact that a show is being made has to be kept
  // outside it.
  await page.getByText("Making its folder…").waitFor();
  await expect.poll(() => asked(page, "createShow")).toHaveLength(1);
});

test("a crew that is no longer as it was shown makes no show, and is read again", async () => {
  const page = await draw(newShow, "full");
  await page.evaluate(() => {
    desk.answers.createShow = () => {
      throw new Error("This crew is no longer in your crews.");
    };
    // Set together with the refusal: when the list is read again, the crew is gone from it and the
    // choice falls back to "Studio".
    desk.answers.ownCrews = () => [];
  });
  await page.getByRole("radio", { name: "Harbour nights" }).click();
  // From before the press on: a toast goes by itself.
  const told = page.getByText("This crew is no longer in your crews.").waitFor();
  await press(page, /Write it.*up to/);
  await told;
  await page.getByRole("radio", { name: "Studio", checked: true }).waitFor();
  // A show that was refused must not go on to the writing.
  expect(await asked(page, "write")).toEqual([]);
});

test("no folder is made while another show is being written", async () => {
  const page = await draw(newShow, "full");
  await page.evaluate(() => {
    // Keeps the first show in writing for as long as the test lasts.
    desk.answers.write = () => new Promise(() => {});
  });
  await press(page, /Write it.*up to/);
  await page.getByText("Mivo is writing your show").waitFor();
  await press(page, "Back to your shows");
  await press(page, "New show");
  // The words went into the show that was made, so the form starts empty, and an example fills it
  // for the second try.
  expect(await idea(page).inputValue()).toBe("");
  await press(page, "The wedding");
  const told = page.getByText("Wait for the writing to finish.").waitFor();
  await press(page, /Write it.*up to/);
  await told;
  // Still the one call from the first show: the second press was refused before a folder was made.
  await expect.poll(() => asked(page, "createShow")).toHaveLength(1);
});

test("a crew that is adjusted for the show makes it from then on", async () => {
  const page = await draw(newShow, "full");
  await press(page, "Adjust Studio…");
  await page.getByRole("dialog").getByRole("radio", { name: "Quicker cuts" }).click();
  await press(page, /^Save/);
  await page.getByRole("radio", { name: "Harbour nights", checked: true }).waitFor();
  // Other members of the request may differ. What counts is the crew it starts from and that the
  // form's choices go with it: "painted" is the style this drawing sets.
  expect(await page.evaluate(() => desk.asked("createOwnCrew"))).toMatchObject([
    [{ base: "studio", starts: { targetSec: 75, style: "painted" } }],
  ]);
  await page.getByRole("button", { name: "Edit Harbour nights…" }).waitFor();
});
