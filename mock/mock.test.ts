/*
 * Drives a running mock over real HTTP and checks what comes back: media by probing the files,
 * money and work through the accounts and the `work` list. One server is shared by the tests, so a
 * test that changes an account has to put it back, and scripted turns have to be used up by the
 * requests that follow them. The restart test runs servers of its own on a temporary folder.
 */
import { execFile } from "node:child_process";
import { randomUUID } from "node:crypto";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { elevenSuccessor } from "../shared/catalog/voices.ts";
import { fields, list, text } from "./exchange.ts";
import { drawPicture } from "./media.ts";
import { type Mock, startMock } from "./server.ts";

let mock: Mock;

beforeAll(async () => {
  mock = await startMock();
});
beforeEach(() => {
  // Emptied in place, not replaced, so whoever else holds this array sees it empty too. The tests
  // can then count from zero.
  mock.work.length = 0;
});
afterAll(() => mock.close());

/**
 * Both headers go along with a request, so the same helpers serve services that read a bearer
 * token and those that read `xi-api-key`.
 */
const KEYS = { Authorization: "Bearer key", "xi-api-key": "key" };

/**
 * The default server is looked up at call time, after `beforeAll` has set it. Redirects are not
 * followed, so that a scripted 307 can be seen as an answer.
 */
const post = (path: string, body: unknown, { origin }: Mock = mock) =>
  fetch(origin + path, {
    method: "POST",
    headers: { ...KEYS, "Content-Type": "application/json" },
    body: JSON.stringify(body),
    redirect: "manual",
  });

const read = async (url: string) => fields(await (await fetch(url, { headers: KEYS })).json());

/**
 * What a file really holds: "h264 1280x720 5", "aac 5". The server shares this process: were it held
 * up, it would close the connection that the next request takes.
 */
async function probe(bytes: Uint8Array): Promise<string[]> {
  const folder = mkdtempSync(join(tmpdir(), "mivo-mock-test-"));
  const file = join(folder, "media");
  writeFileSync(file, bytes);
  const entries = "stream=codec_name,width,height,duration";
  const told = ["-v", "error", "-show_entries", entries, "-of", "json", file];
  const { stdout } = await promisify(execFile)("ffprobe", told);
  rmSync(folder, { recursive: true });
  // Whatever ffprobe leaves out is dropped from the words: an AAC stream has no width, so 3.98
  // seconds of it read "aac 4". Rounding absorbs the small padding that encoders add.
  return list(JSON.parse(stdout).streams)
    .map(fields)
    .map(({ codec_name, width, height, duration }) =>
      [codec_name, width && `${width}x${height}`, duration && Math.round(Number(duration))]
        .filter(Boolean)
        .join(" "),
    );
}

/** Asks until the job has its output. */
async function settled(ask: () => Promise<string | undefined>): Promise<Uint8Array> {
  // An undefined or empty address means "not yet". The pause also gives the server, which runs in
  // this process, time to work.
  for (;;) {
    const url = await ask();
    if (url) return new Uint8Array(await (await fetch(url, { headers: KEYS })).arrayBuffer());
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
}

const base64 = (data: unknown) => Buffer.from(text(data), "base64");
const picture = { model: "google/gemini-3-pro-image", prompt: "A red door", resolution: "1K" };

test("pictures and clips come in the size, the length and with the sound asked", async () => {
  const drawn = await post("/openrouter/api/v1/images", { ...picture, aspect_ratio: "9:16" });
  const { data, usage } = fields(await drawn.json());
  // 1024 × 16 / 9 is about 1820.4, and `even` in media.ts gives whole, even sides.
  expect(await probe(base64(fields(list(data)[0]).b64_json))).toEqual(["mjpeg 1024x1820"]);
  // The cost told to the client has to be the one that was booked. The entry is the first because
  // the list was emptied before this test.
  expect(usage).toEqual({ cost: mock.work[0]?.costUsd });

  const filmed = await post("/openrouter/api/v1/videos", {
    model: "google/veo-3.1-lite",
    prompt: "A red door opens",
    duration: 4,
    resolution: "720p",
    aspect_ratio: "16:9",
    generate_audio: true,
  });
  const { polling_url } = fields(await filmed.json());
  const clip = await settled(async () =>
    list((await read(text(polling_url))).unsigned_urls)
      .map(text)
      .at(0),
  );
  expect(await probe(clip)).toEqual(["h264 1280x720 4", "aac 4"]);

  // The frame is upright while the request below says "adaptive", so the clip's shape has to come
  // from the picture: 480 × 1280 / 720 is 853.3, and the nearest even side is 854.
  const upright = await drawPicture({ prompt: "A tower", note: "", width: 720, height: 1280 });
  const frame = `data:image/jpeg;base64,${upright.toString("base64")}`;
  const task = await post("/byteplus/api/v3/contents/generations/tasks", {
    model: "dreamina-seedance-2-5-260628",
    content: [
      { type: "text", text: "It falls" },
      { type: "image_url", image_url: { url: frame }, role: "first_frame" },
    ],
    duration: 5,
    resolution: "480p",
    ratio: "adaptive",
    generate_audio: false,
  });
  const { id } = fields(await task.json());
  const silent = await settled(async () => {
    const state = await read(`${mock.origin}/byteplus/api/v3/contents/generations/tasks/${id}`);
    // `text` makes an empty string of a missing address; it becomes undefined here, and `settled`
    // asks again.
    return text(fields(state.content).video_url) || undefined;
  });
  // A single entry proves that there is no sound stream.
  expect(await probe(silent)).toEqual(["h264 480x854 5"]);
});

test("lines, re-voiced recordings and music are real recordings", async () => {
  const speak = async (voice: string, text: string) => {
    const path = `/elevenlabs/v1/text-to-speech/${elevenSuccessor(voice)?.id}`;
    const spoken = await post(path, { text, model_id: "eleven_v3" });
    return new Uint8Array(await spoken.arrayBuffer());
  };
  // The tag and the curly apostrophe are there on purpose: `readOut` drops the one and straightens
  // the other. With the apostrophe left as it is, `isEnglish` would refuse the line and it would
  // be hummed.
  const words = "[dry] There’s only one stop. Everybody off, please.";
  const [george, lily] = await Promise.all([speak("George", words), speak("Lily", words)]);
  expect(george).not.toEqual(lily);
  expect((await probe(george)).join()).toMatch(/^mp3 [3-5]$/);
  // No voice of this machine speaks it: it is hummed.
  const line = await speak("George", "é".repeat(45));
  // 45 letters at 15 a second make 3 seconds.
  expect(await probe(line)).toEqual(["mp3 3"]);

  // Sent without `post`: fetch has to write the content type itself, since it alone knows the
  // form's boundary, and `bodyOf` needs that to take the form apart.
  const form = new FormData();
  form.set("audio", new Blob([line], { type: "audio/mpeg" }), "clip-audio");
  form.set("model_id", "eleven_multilingual_sts_v2");
  const other = await fetch(`${mock.origin}/elevenlabs/v1/speech-to-speech/MockVoice00000000001`, {
    method: "POST",
    headers: KEYS,
    body: form,
  });
  // The length stays because `pitched` undoes its own change of pace: at a pitch of 1.2 the
  // samples play 1.2 times as fast, then `atempo` slows them by the same factor.
  expect(await probe(new Uint8Array(await other.arrayBuffer()))).toEqual(["mp3 3"]);

  const played = await post("/openrouter/api/v1/chat/completions", {
    model: "google/lyria-3-clip-preview",
    messages: [{ role: "user", content: "A waltz" }],
    modalities: ["audio"],
    stream: true,
  });
  // Keeps the event lines that carry a JSON object, which leaves out blank lines and an end mark
  // such as "data: [DONE]"; `slice(6)` takes off "data: ".
  const audio = (await played.text())
    .split("\n")
    .filter((line) => line.startsWith("data: {"))
    .map((line) => fields(fields(fields(list(JSON.parse(line.slice(6)).choices)[0]).delta).audio))
    .map(({ data }) => text(data));
  // The pieces are joined before decoding, because a piece whose length is no multiple of four
  // could not be decoded by itself.
  expect(await probe(base64(audio.join("")))).toEqual(["mp3 30"]);
});

test("Runware answers again for an id that it knows, and makes nothing twice", async () => {
  const task = {
    taskType: "imageInference",
    taskUUID: randomUUID(),
    positivePrompt: "A red door",
    width: 1024,
    height: 1024,
  };
  // The work is done but its answer is lost, so the client has nothing but the id it chose itself.
  mock.script("runware", "picture", { ends: "reset-after" });
  await expect(post("/runware/v1", [task])).rejects.toThrow();
  const ask = async () => {
    const asked = await post("/runware/v1", [{ ...task, taskType: "getTaskDetails" }]);
    const [details] = list(fields(await asked.json()).data);
    const [answer] = list(fields(details).response);
    return text(fields(list(fields(answer).data)[0]).imageURL) || undefined;
  };
  expect(await probe(await settled(ask))).toEqual(["mjpeg 1024x1024"]);
  const again = fields(await (await post("/runware/v1", [task])).json());
  // Sending the same id again is refused with a conflict, and the count below stays at one:
  // neither the question nor the repeat booked any work.
  expect(fields(list(again.errors)[0]).code).toBe("conflictTaskUUID");
  expect(mock.work).toHaveLength(1);
});

test("a stand-in that starts again knows its clips, accounts and notes", async () => {
  const folder = mkdtempSync(join(tmpdir(), "mivo-mock-test-"));
  const tasks = "/api/v3/contents/generations/tasks";
  const before = await startMock({ folder });
  const clip = { model: "dreamina-seedance-2-5-260628", duration: 3, resolution: "480p" };
  const content = [{ type: "text", text: "It falls" }];
  const task = await post(`/byteplus${tasks}`, { ...clip, ratio: "9:16", content }, before);
  const { id } = fields(await task.json());
  await post("/openrouter/api/v1/images", picture, before);
  const note = { id: "0".repeat(26), text: "Hello", secretHash: "" };
  await post("/feedback/v1/feedback", note, before);
  // A number copied out before closing, to compare with what the second server reads back.
  const { used } = before.accounts.openrouter;
  // Closed before the next one starts, so that the second server has nothing but the folder to
  // know things from.
  await before.close();

  const after = await startMock({ folder });
  expect(used).toBeGreaterThan(0);
  expect(after.accounts.openrouter.used).toBe(used);
  const film = await settled(async () => {
    const state = await read(`${after.origin}/byteplus${tasks}/${id}`);
    return text(fields(state.content).video_url) || undefined;
  });
  expect(await probe(film)).toEqual(["h264 480x854 3"]);
  const asked = await fetch(`${after.origin}/feedback/v1/feedback/${note.id}`);
  // A 401 and not a 404 shows that the note was found again: `owned` looks it up before it checks
  // the secret, and this request brings none.
  expect(asked.status).toBe(401);
  await after.close();
  rmSync(folder, { recursive: true });
});

test("an account or a key with nothing left is told which it is", async () => {
  const { openrouter } = mock.accounts;
  // A copy of the values, since the account itself is changed below.
  const before = { ...openrouter };
  const refusal = async () => {
    const answer = await post("/openrouter/api/v1/images", picture);
    return [answer.status, fields(fields(fields(await answer.json()).error).metadata).limit_source];
  };
  // A limit equal to what is used leaves the key nothing, while the account still has credit.
  openrouter.keyLimit = openrouter.used;
  expect(await refusal()).toEqual([403, "openrouter_key_limit"]);
  // Puts the key's limit back and uses up the credits in one step, so that just one of the two is
  // exhausted at a time.
  Object.assign(openrouter, before, { credits: openrouter.used });
  expect(await refusal()).toEqual([402, "openrouter_credits"]);
  // Later tests draw on the same account and would be refused without this.
  Object.assign(openrouter, before);
});

test("requests end as they are scripted, each in its turn", async () => {
  const draw = () => post("/openrouter/api/v1/images", picture);
  // Makes one string of an answer or an error, so that both can be compared alike. Reading the
  // body belongs inside the `try`: a connection cut midway fails there, after `fetch` has already
  // succeeded.
  const ending = async () => {
    try {
      const response = await draw();
      return `${response.status} ${(await response.text()).slice(0, 5)}`;
    } catch (error) {
      return String(error);
    }
  };
  const script = (turn: Parameters<Mock["script"]>[2], times?: number) =>
    mock.script("openrouter", "picture", turn, times);
  // Turns are taken in the order they are scripted, so the expectations below have to keep to it.
  // The 402 is scripted for two requests, which makes six in all.
  script({ ends: "reset-before" });
  script({ ends: "reset-after" });
  script({ ends: "cut" });
  script({ status: 402, body: "no" }, 2);
  script({ redirect: "/elsewhere" });
  expect(await ending()).toBe("TypeError: fetch failed");
  expect(mock.work).toHaveLength(0);
  expect(await ending()).toBe("TypeError: fetch failed");
  expect(await ending()).toBe("TypeError: terminated");
  // "reset-after" and "cut" both did their work before the connection broke; "reset-before" did
  // none.
  expect(mock.work).toHaveLength(2);
  // The awaits in the array run one after the other, so each request meets the turn meant for it.
  expect([await ending(), await ending(), await ending()]).toEqual([
    '402 "no"',
    '402 "no"',
    "307 {}",
  ]);
  // Still two: a scripted status or redirect takes the place of the work.
  expect(mock.work).toHaveLength(2);

  // The bytes need not be a picture: they come back just as given, and the scripted cost replaces
  // the service's price.
  script({ costUsd: 7, media: Buffer.from("none") });
  const { data, usage } = fields(await (await draw()).json());
  expect([base64(fields(list(data)[0]).b64_json).toString(), usage]).toEqual(["none", { cost: 7 }]);
});
