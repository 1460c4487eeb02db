/*
 * Runs creations, changes and removals against a small server in memory, and checks what the
 * person is told, what is stored and which requests were made. The stubbed `fetch` takes one fate
 * from `fates` for each request, in the order of sending, notes the method in `asked` and lets
 * `serve` act on `notes` unless the fate prevents it. A test must therefore list the fates of
 * reads too; once the list is empty, requests go well. `beforeEach` sets all of this anew, with a
 * new token getter, so that no test meets the doubts of another.
 */
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { apiGet, type TokenGetter } from './api';
import { UNREACHABLE } from './api-error';
import { duringPress } from './presses';
import { MAYBE_SAVED, SAVED_EARLIER, watchUnseenWrites } from './write-once';
import { apiChange, apiCreate, apiRemove } from './writes';

type Note = { id: number; text: string; isDraft?: boolean; author?: string };
/** "lost" is carried out but not answered. What is "down", refused with a status or asks for a "code" is not. */
type Fate = 'fine' | 'lost' | 'down' | 'silent' | 'code' | number;

const ME = { id: 1, email: 'ana@x.co', display_name: 'Ana' };
let notes: Note[];
let fates: Fate[];
let asked: string[];
let getToken: TokenGetter;
/** Whether a note tells who wrote it. */
let isSigned: boolean;

function store(text: string, more?: Partial<Note>) {
  // The id is the count plus one, which stays unique only while nothing has been removed: the
  // tests that remove a note store none.
  const note = { id: notes.length + 1, text, isDraft: false, author: isSigned ? 'Ana' : undefined, ...more };
  notes.push(note);
  return note;
}

function serve(method: string, path: string, text: string) {
  if (path === '/me') return Response.json({ user: ME });
  if (path === '/notes') return Response.json(method === 'POST' ? store(text) : notes);
  const note = notes.find(({ id }) => path === `/notes/${id}`);
  if (!note) return Response.json({}, { status: 404 });
  if (method === 'PATCH') note.text = text;
  if (method === 'DELETE') notes = notes.filter((other) => other !== note);
  return Response.json(note);
}

beforeEach(() => {
  [notes, fates, asked, isSigned] = [[{ id: 1, text: 'old' }], [], [], false];
  getToken = async () => 'token';
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('fetch', async (path: string, { method, body = '{}' }: { method: string; body?: string }) => {
    asked.push(method);
    const fate = fates.shift() ?? 'fine';
    if (fate === 'silent') return new Promise(() => {});
    if (fate === 'code') return Response.json({ detail: 'Enter a code', code: 'mfa_required' }, { status: 403 });
    if (typeof fate === 'number') return Response.json({ detail: `Status ${fate}` }, { status: fate });
    // A "lost" request is served before the error below is thrown, a "down" one is not. The caller
    // gets the same error for both, and only a read can tell them apart.
    const answer = fate !== 'down' && serve(method, path, JSON.parse(body).text);
    if (fate !== 'fine') throw new TypeError('Failed to fetch');
    return answer;
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const texts = () => notes.map(({ text }) => text);
const add = (text: string, batch?: object) =>
  apiCreate<Note>('/notes', { text, isDraft: false }, getToken, {
    read: () => apiGet('/notes', getToken),
    isLike: (note) => note.text === text,
    authorOf: ({ author }) => author,
    batch,
  });
const edit = (text: string) =>
  apiChange('PATCH', '/notes/1', { text }, getToken, { read: () => apiGet<Note>('/notes/1', getToken) });

describe('a creation without an id of its own', () => {
  let form: object;
  let told: string[];
  beforeEach(() => {
    [form, told] = [{}, []];
  });

  /** Presses the button of the open form. The requests of the press meet these fates; the first one reads the list. */
  const press =
    (text: string, ...fate: Fate[]) =>
    async () => {
      fates = fate;
      told.push(
        await duringPress(form, () => add(text)).then(
          () => 'saved',
          (failure) => failure.message,
        ),
      );
    };
  // Longer than the 500 ms of `DOUBLE_CLICK`: without it, a press after a warning gets the same
  // warning again.
  const pause = () => void vi.advanceTimersByTime(1_000);
  // A new object is a new form, so a note found from here on by its content or author counts only
  // as similar.
  const reopen = () => {
    form = {};
  };
  const signed = () => {
    isSigned = true;
  };
  const stored = (text: string, more?: Partial<Note>) => () => void store(text, more);
  /** A long upload of another form. Nothing that is pressed meanwhile belongs to it. */
  const upload = () => void duringPress({}, () => new Promise(() => {}));
  // The list is read, the note is stored without an answer, and the read that looks for it fails.
  // The doubt stays with `wasMissing` false, so the next press in the same form may accept the
  // note by its content.
  const OUTAGE: Fate[] = ['fine', 'lost', 'down'];

  // `tells` has one entry for each press, and `adds` is what stands after "old" at the end. Take
  // the second one in another form: the first press stores "a" and leaves a doubt; the press after
  // `reopen` finds "a", but from another form, so it drops the doubt and warns; after the pause
  // nothing holds the third press up, and a second "a" is stored. After a plain 500 the read does
  // show the note missing, so an equal one that turns up later needs the person's name as well.
  it.each<{ story: string; steps: (() => unknown)[]; tells: string[]; adds: string[] }>([
    {
      story: 'is saved when only its answer was lost',
      steps: [press('a', 'fine', 'lost')],
      tells: ['saved'],
      adds: ['a'],
    },
    {
      story: 'is found at the next press in the same form',
      steps: [press('a', ...OUTAGE), press('a')],
      tells: [UNREACHABLE, 'saved'],
      adds: ['a'],
    },
    {
      story: 'is found at the next press, also when two-step verification was demanded in between',
      steps: [press('a', 'fine', 'lost', 'code'), press('a')],
      tells: [UNREACHABLE, 'saved'],
      adds: ['a'],
    },
    {
      story: 'is meant as a second one in another form',
      steps: [press('a', ...OUTAGE), reopen, press('a'), pause, press('a')],
      tells: [UNREACHABLE, MAYBE_SAVED, 'saved'],
      adds: ['a', 'a'],
    },
    {
      story: 'is not sent by the second click of a double click',
      steps: [press('a', ...OUTAGE), reopen, press('a'), press('a')],
      tells: [UNREACHABLE, MAYBE_SAVED, MAYBE_SAVED],
      adds: ['a'],
    },
    {
      story: 'is not taken for a colleague’s equal one that came after the failure',
      steps: [press('a', 'fine', 500), stored('a'), press('a'), pause, press('a')],
      tells: ['Status 500', MAYBE_SAVED, 'saved'],
      adds: ['a', 'a'],
    },
    {
      story: 'is found by its author when a slow server finished it after the failure',
      steps: [signed, press('a', 'fine', 504), stored('a', { author: 'ana@x.co' }), press('a')],
      tells: ['Status 504', 'saved'],
      adds: ['a'],
    },
    {
      story: 'is not taken for one of another author',
      steps: [signed, press('a', 'fine', 'down', 'down'), stored('a', { author: 'Bo' }), press('a'), pause, press('a')],
      tells: [UNREACHABLE, MAYBE_SAVED, 'saved'],
      adds: ['a', 'a'],
    },
    {
      story: 'is not taken for a similar one that differs in what it shows',
      steps: [press('a', 'fine', 'down', 'down'), stored('a', { isDraft: true }), press('a'), pause, press('a')],
      tells: [UNREACHABLE, MAYBE_SAVED, 'saved'],
      adds: ['a', 'a'],
    },
    {
      story: 'stops an edited text once, and is still known afterwards',
      steps: [press('a', ...OUTAGE), press('b'), pause, press('b'), press('c'), press('a')],
      tells: [UNREACHABLE, SAVED_EARLIER, 'saved', 'saved', 'saved'],
      adds: ['a', 'b', 'c'],
    },
    {
      story: 'lets an edited text pass when it has not arrived',
      steps: [press('a', 'fine', 'down', 'down'), press('b')],
      tells: [UNREACHABLE, 'saved'],
      adds: ['b'],
    },
    {
      story: 'is not sent again while the read keeps failing',
      steps: [press('a', ...OUTAGE), press('a', 500), press('a')],
      tells: [UNREACHABLE, 'Status 500', 'saved'],
      adds: ['a'],
    },
    {
      story: 'is left to the person when it is not known what was there before',
      steps: [press('old', 'down', 500), pause, press('old')],
      tells: [`Status 500. ${MAYBE_SAVED}`, 'saved'],
      adds: ['old'],
    },
    {
      story: 'is meant as a second one in another form, also while something else is being saved',
      steps: [upload, press('a', ...OUTAGE), reopen, press('a'), pause, press('a')],
      tells: [UNREACHABLE, MAYBE_SAVED, 'saved'],
      adds: ['a', 'a'],
    },
    {
      story: 'stops an edited text once, also while something else is being saved',
      steps: [upload, press('a', ...OUTAGE), press('b'), pause, press('b')],
      tells: [UNREACHABLE, SAVED_EARLIER, 'saved'],
      adds: ['a', 'b'],
    },
    {
      story: 'stops a text that was tried before when another attempt has arrived since',
      steps: [press('a', 'fine', 'down', 'down'), press('b', 'fine', ...OUTAGE), press('a')],
      tells: [UNREACHABLE, UNREACHABLE, SAVED_EARLIER],
      adds: ['b'],
    },
    {
      story: 'is not sent again over a failed read, though an earlier read has shown it missing',
      steps: [signed, press('a', 'fine', 504), stored('a', { author: 'Ana' }), press('a', 'down'), press('a')],
      tells: ['Status 504', UNREACHABLE, 'saved'],
      adds: ['a'],
    },
  ])('$story', async ({ steps, tells, adds }) => {
    for (const step of steps) await step();
    expect([told, texts()]).toEqual([tells, ['old', ...adds]]);
  });

  it('does not stop the others of its batch', async () => {
    fates = [...OUTAGE];
    const sent = duringPress(form, async () => {
      const batch = {};
      // Without the shared `batch`, the doubt about "a" would stop "b" with a warning.
      return [await add('a', batch).catch(() => 'lost'), await add('b', batch)];
    });
    expect(await sent).toMatchObject(['lost', { text: 'b' }]);
    await press('a')();
    expect(texts()).toEqual(['old', 'a', 'b']);
  });

  it('has the screens show what is stored when it can’t be told from another', async () => {
    const unseen = vi.fn();
    onTestFinished(watchUnseenWrites(unseen));
    // The list could not be read before the write, so the "old" that was there already can't be
    // ruled out as the new one.
    await press('old', 'down', 500)();
    expect(unseen).toHaveBeenCalledOnce();
  });

  it('joins an equal one that is under way, but not one that is over', async () => {
    await Promise.all([add('a'), add('b'), add('a')]);
    await add('a');
    expect(texts()).toEqual(['old', 'a', 'b', 'a']);
  });

  it('reads nothing after a refusal', async () => {
    fates = ['fine', 422];
    await expect(add('a')).rejects.toThrow('Status 422');
    // The GET is the read of the list before the write; a 422 is an answer, so no second read
    // follows.
    expect(asked).toEqual(['GET', 'POST']);
  });

  it('can be sent by a person who may not read the list', async () => {
    // First call: list refused, write fails with 500, check refused. Second call: check refused,
    // list refused, write goes well. `find` takes the refused checks for "missing", or the doubt
    // would block this person for good.
    fates = [403, 500, 403, 403, 403];
    await expect(add('a')).rejects.toThrow('Status 500');
    await add('a');
    expect(texts()).toEqual(['old', 'a']);
  });

  it('does not wait for ever for the list', async () => {
    // The time limit needs a faked `setTimeout` too, and the set-up fakes only `Date`.
    vi.useFakeTimers();
    fates = ['silent'];
    const added = add('a');
    await vi.advanceTimersByTimeAsync(5_000);
    expect(await added).toMatchObject({ id: 2, text: 'a' });
  });

  it('leaves no doubt to the next person', async () => {
    fates = [...OUTAGE];
    await expect(add('a')).rejects.toThrow(UNREACHABLE);
    getToken = async () => 'another';
    // Id 2 went to the first person's note, whose answer was lost.
    expect(await add('a')).toMatchObject({ id: 3, text: 'a' });
  });
});

describe.each([
  ['a change', 'PATCH', () => edit('new'), ['new']],
  ['a removal', 'DELETE', () => apiRemove('/notes/1', getToken), []],
])('%s', (_, method, write, after) => {
  // No list is read before these writes, as the state shows by itself whether it was reached. With
  // a 500, the first call writes and reads; the second reads for the doubt, finds nothing and
  // writes again: four requests. With "lost" and "down", the second call's read finds the state
  // and nothing more is sent.
  it.each<{ does: string; trouble: Fate[]; failures: number; requests: string[] }>([
    {
      does: 'is one request when all goes well',
      trouble: [],
      failures: 0,
      requests: [method],
    },
    {
      does: 'counts as done when the read shows it',
      trouble: ['lost'],
      failures: 0,
      requests: [method, 'GET'],
    },
    {
      does: 'fails when the read does not show it, and can be sent again',
      trouble: [500],
      failures: 1,
      requests: [method, 'GET', 'GET', method],
    },
    {
      does: 'is read first at the next press when the read failed too',
      trouble: ['lost', 'down'],
      failures: 1,
      requests: [method, 'GET', 'GET'],
    },
  ])('$does', async ({ trouble, failures, requests }) => {
    fates = [...trouble];
    if (failures) await expect(write()).rejects.toThrow();
    await write();
    expect([texts(), asked]).toEqual([after, requests]);
  });
});

it('sends a change back to a state that an earlier change is still on its way to', async () => {
  // Each change clears the others from those under way. If the last "off" joined the first, the
  // note would end as "on".
  await Promise.all([edit('off'), edit('on'), edit('off')]);
  expect(texts()).toEqual(['off']);
});

it('sends a change again when a removal has come between', async () => {
  // The last change meets a note already removed and gets a 404, hence `allSettled`. Without the
  // removal it would join the first and send nothing.
  await Promise.allSettled([edit('on'), apiRemove('/notes/1', getToken), edit('on')]);
  expect(asked).toEqual(['PATCH', 'DELETE', 'PATCH']);
});
