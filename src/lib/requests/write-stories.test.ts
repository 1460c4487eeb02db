/*
 * Generates random sequences of presses, failures and colleagues' notes, and checks `addOnce`
 * against a simple model of the server. `play` runs the steps one by one; a press goes through
 * `duringPress` and `addOnce` to `send`, which stores or loses the note as its fate says. `unseen`
 * links the two sides: notes stored behind an error go in, a warning or a found note takes them
 * out, and a further send while it still holds one is a fault. Faults are collected and asserted
 * at the end of the story.
 */
import fc from 'fast-check';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from './api-error';
import { duringPress } from './presses';
import { addOnce, MAYBE_SAVED, SAVED_EARLIER } from './write-once';

type Note = { id: number; text: string; author: string | undefined };
/** What becomes of a write: "late" fails and is stored later, "slow" is stored at once and answered later. */
const FATES = ['fine', 'lost', 'down', 'late', 'slow', 'refused'] as const;
const form = fc.nat(1);
const text = fc.constantFrom('a', 'b');
const step = fc.oneof(
  {
    weight: 6,
    arbitrary: fc.record({ is: fc.constant('press' as const), form, text, fate: fc.constantFrom(...FATES) }),
  },
  { weight: 2, arbitrary: fc.record({ is: fc.constant('reopen' as const), form }) },
  { weight: 1, arbitrary: fc.record({ is: fc.constant('colleague' as const), text }) },
  {
    weight: 2,
    arbitrary: fc.record({ is: fc.constantFrom('late ones arrive', 'slow ones are answered', 'reads fail', 'upload') }),
  },
);

/**
 * Only `Date` is faked, so this is a real timer: promise chains that can go on have done so before
 * the next step.
 */
const turns = () => new Promise((resolve) => setTimeout(resolve));

/** Plays a story with two forms open side by side, and holds every outcome to what the server has stored. */
async function play(steps: (typeof step extends fc.Arbitrary<infer Step> ? Step : never)[], isSigned: boolean) {
  // A new getter for each story gives it places of its own in `write-once`, so no doubt or warning
  // passes from one story to the next.
  const getToken = async () => 'token';
  const notes: Note[] = [];
  const forms = [0, 1].map(() => ({ key: {}, isBusy: false }));
  const saved = new Set<number>();
  /** Stored records whose writer got an error, and has not been warned since. */
  const unseen = new Set<Note>();
  const faults: string[] = [];
  const late: { text: string; isExcused: boolean }[] = [];
  const slow: (() => void)[] = [];
  let readsFail = false;
  const store = (text: string, author: string) => {
    const note = { id: notes.length + 1, text, author: isSigned ? author : undefined };
    notes.push(note);
    return note;
  };

  /** The person has been warned, or nobody could know: a write arrives only after the next one has looked for it. */
  function excuse() {
    unseen.clear();
    for (const one of late) one.isExcused = true;
  }
  async function send(text: string, fate: (typeof FATES)[number]) {
    if (unseen.size > 0) faults.push('A record is stored again without a warning.');
    excuse();
    if (fate === 'refused') throw new ApiError(422, 'Refused');
    if (fate === 'late') late.push({ text, isExcused: false });
    if (fate === 'late' || fate === 'down') throw new ApiError(504, 'No answer');
    const note = store(text, 'Ana');
    if (fate === 'slow') await new Promise<void>((resolve) => slow.push(resolve));
    if (fate === 'lost') {
      unseen.add(note);
      throw new ApiError(0, 'No answer');
    }
    return note;
  }
  async function press(at: number, text: string, fate: (typeof FATES)[number]) {
    const form = forms[at];
    if (!form || form.isBusy) return;
    form.isBusy = true;
    const creation = {
      read: async () => (readsFail ? Promise.reject(new ApiError(0, 'No answer')) : [...notes]),
      isLike: (note: Note) => note.text === text,
      shows: { text },
      authorOf: ({ author }: Note) => author,
      send: () => send(text, fate),
    };
    try {
      const note = await duringPress(form.key, () => addOnce('notes', text, getToken, creation));
      // An id already in `saved` means that two presses were told that the same note was theirs.
      if (note.text !== text || saved.has(note.id)) faults.push('A record counts as saved that was not sent.');
      saved.add(note.id);
      unseen.delete(note);
      form.key = {};
    } catch (failure) {
      const { message } = failure as ApiError;
      // `MAYBE_SAVED` may stand behind the server's own reason in one message, hence `endsWith`.
      if (message.endsWith(MAYBE_SAVED) || message === SAVED_EARLIER) excuse();
    }
    form.isBusy = false;
  }

  const pressed: Promise<void>[] = [];
  for (const one of steps) {
    // One second is more than the 500 ms of a double click, so a repeated press is judged by what
    // is stored and not stopped as a second click.
    vi.advanceTimersByTime(1_000);
    // Not awaited: a slow press ends only when a later step answers it.
    if (one.is === 'press') pressed.push(press(one.form, one.text, one.fate));
    else if (one.is === 'reopen') Object.assign(forms[one.form] ?? {}, { key: {} });
    else if (one.is === 'colleague') store(one.text, 'Bo');
    else if (one.is === 'upload') void duringPress({}, () => new Promise(() => {}));
    else if (one.is === 'reads fail') readsFail = !readsFail;
    else if (one.is === 'late ones arrive') {
      for (const { text, isExcused } of late.splice(0)) {
        const note = store(text, 'Ana');
        if (!isExcused) unseen.add(note);
      }
    }
    if (one.is === 'slow ones are answered') for (const answer of slow.splice(0)) answer();
    await turns();
  }
  // Presses still waiting for a slow answer would otherwise keep `Promise.all` from ending.
  for (const answer of slow) answer();
  await Promise.all(pressed);
  expect(faults).toEqual([]);
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
  // Only the `/me` lookup reaches `fetch`, since the stories bring their own `read` and `send`.
  vi.stubGlobal('fetch', async () => Response.json({ user: { id: 1, email: 'ana@x.co', display_name: 'Ana' } }));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('calls nothing saved that is not stored, and stores nothing twice without a warning, whatever happens', async () => {
  const story = fc.asyncProperty(fc.array(step, { maxLength: 12 }), fc.boolean(), play);
  await fc.assert(story, { numRuns: 300, seed: 7 });
});
