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
  const pause = () => void vi.advanceTimersByTime(1_000);
  const reopen = () => {
    form = {};
  };
  const signed = () => {
    isSigned = true;
  };
  const stored = (text: string, more?: Partial<Note>) => () => void store(text, more);
  /** A long upload of another form. Nothing that is pressed meanwhile belongs to it. */
  const upload = () => void duringPress({}, () => new Promise(() => {}));
  const OUTAGE: Fate[] = ['fine', 'lost', 'down'];

  it.each<[string, (() => unknown)[], string[], string[]]>([
    ['is saved when only its answer was lost', [press('a', 'fine', 'lost')], ['saved'], ['a']],
    ['is found at the next press in the same form', [press('a', ...OUTAGE), press('a')], [UNREACHABLE, 'saved'], ['a']],
    [
      'is found at the next press, also when two-step verification was demanded in between',
      [press('a', 'fine', 'lost', 'code'), press('a')],
      [UNREACHABLE, 'saved'],
      ['a'],
    ],
    [
      'is meant as a second one in another form',
      [press('a', ...OUTAGE), reopen, press('a'), pause, press('a')],
      [UNREACHABLE, MAYBE_SAVED, 'saved'],
      ['a', 'a'],
    ],
    [
      'is not sent by the second click of a double click',
      [press('a', ...OUTAGE), reopen, press('a'), press('a')],
      [UNREACHABLE, MAYBE_SAVED, MAYBE_SAVED],
      ['a'],
    ],
    [
      'is not taken for a colleague’s equal one that came after the failure',
      [press('a', 'fine', 500), stored('a'), press('a'), pause, press('a')],
      ['Status 500', MAYBE_SAVED, 'saved'],
      ['a', 'a'],
    ],
    [
      'is found by its author when a slow server finished it after the failure',
      [signed, press('a', 'fine', 504), stored('a', { author: 'ana@x.co' }), press('a')],
      ['Status 504', 'saved'],
      ['a'],
    ],
    [
      'is not taken for one of another author',
      [signed, press('a', 'fine', 'down', 'down'), stored('a', { author: 'Bo' }), press('a'), pause, press('a')],
      [UNREACHABLE, MAYBE_SAVED, 'saved'],
      ['a', 'a'],
    ],
    [
      'is not taken for a similar one that differs in what it shows',
      [press('a', 'fine', 'down', 'down'), stored('a', { isDraft: true }), press('a'), pause, press('a')],
      [UNREACHABLE, MAYBE_SAVED, 'saved'],
      ['a', 'a'],
    ],
    [
      'stops an edited text once, and is still known afterwards',
      [press('a', ...OUTAGE), press('b'), pause, press('b'), press('c'), press('a')],
      [UNREACHABLE, SAVED_EARLIER, 'saved', 'saved', 'saved'],
      ['a', 'b', 'c'],
    ],
    [
      'lets an edited text pass when it has not arrived',
      [press('a', 'fine', 'down', 'down'), press('b')],
      [UNREACHABLE, 'saved'],
      ['b'],
    ],
    [
      'is not sent again while the read keeps failing',
      [press('a', ...OUTAGE), press('a', 500), press('a')],
      [UNREACHABLE, 'Status 500', 'saved'],
      ['a'],
    ],
    [
      'is left to the person when it is not known what was there before',
      [press('old', 'down', 500), pause, press('old')],
      [`Status 500. ${MAYBE_SAVED}`, 'saved'],
      ['old'],
    ],
    [
      'is meant as a second one in another form, also while something else is being saved',
      [upload, press('a', ...OUTAGE), reopen, press('a'), pause, press('a')],
      [UNREACHABLE, MAYBE_SAVED, 'saved'],
      ['a', 'a'],
    ],
    [
      'stops an edited text once, also while something else is being saved',
      [upload, press('a', ...OUTAGE), press('b'), pause, press('b')],
      [UNREACHABLE, SAVED_EARLIER, 'saved'],
      ['a', 'b'],
    ],
    [
      'stops a text that was tried before when another attempt has arrived since',
      [press('a', 'fine', 'down', 'down'), press('b', 'fine', ...OUTAGE), press('a')],
      [UNREACHABLE, UNREACHABLE, SAVED_EARLIER],
      ['b'],
    ],
    [
      'is not sent again over a failed read, though an earlier read has shown it missing',
      [signed, press('a', 'fine', 504), stored('a', { author: 'Ana' }), press('a', 'down'), press('a')],
      ['Status 504', UNREACHABLE, 'saved'],
      ['a'],
    ],
  ])('%s', async (_, steps, expected, added) => {
    for (const step of steps) await step();
    expect([told, texts()]).toEqual([expected, ['old', ...added]]);
  });

  it('does not stop the others of its batch', async () => {
    fates = [...OUTAGE];
    const sent = duringPress(form, async () => {
      const batch = {};
      return [await add('a', batch).catch(() => 'lost'), await add('b', batch)];
    });
    expect(await sent).toMatchObject(['lost', { text: 'b' }]);
    await press('a')();
    expect(texts()).toEqual(['old', 'a', 'b']);
  });

  it('has the screens show what is stored when it can’t be told from another', async () => {
    const unseen = vi.fn();
    onTestFinished(watchUnseenWrites(unseen));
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
    expect(asked).toEqual(['GET', 'POST']);
  });

  it('can be sent by a person who may not read the list', async () => {
    fates = [403, 500, 403, 403, 403];
    await expect(add('a')).rejects.toThrow('Status 500');
    await add('a');
    expect(texts()).toEqual(['old', 'a']);
  });

  it('does not wait for ever for the list', async () => {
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
    expect(await add('a')).toMatchObject({ id: 3, text: 'a' });
  });
});

describe.each([
  ['a change', 'PATCH', () => edit('new'), ['new']],
  ['a removal', 'DELETE', () => apiRemove('/notes/1', getToken), []],
])('%s', (_, method, write, after) => {
  it.each<[string, Fate[], number, string[]]>([
    ['is one request when all goes well', [], 0, [method]],
    ['counts as done when the read shows it', ['lost'], 0, [method, 'GET']],
    ['fails when the read does not show it, and can be sent again', [500], 1, [method, 'GET', 'GET', method]],
    ['is read first at the next press when the read failed too', ['lost', 'down'], 1, [method, 'GET', 'GET']],
  ])('%s', async (_, trouble, failures, requests) => {
    fates = [...trouble];
    if (failures) await expect(write()).rejects.toThrow();
    await write();
    expect([texts(), asked]).toEqual([after, requests]);
  });
});

it('sends a change back to a state that an earlier change is still on its way to', async () => {
  await Promise.all([edit('off'), edit('on'), edit('off')]);
  expect(texts()).toEqual(['off']);
});

it('sends a change again when a removal has come between', async () => {
  await Promise.allSettled([edit('on'), apiRemove('/notes/1', getToken), edit('on')]);
  expect(asked).toEqual(['PATCH', 'DELETE', 'PATCH']);
});
