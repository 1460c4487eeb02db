import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { apiGet, type TokenGetter } from './api';
import { UNREACHABLE } from './api-error';
import { apiChange, apiCreate, apiRemove, holds, MAYBE_SAVED, SAVED_EARLIER, watchUnseenWrites } from './writes';

type Note = { id: number; text: string };
/** "lost" is carried out but not answered; "down" and a status are not carried out. */
type Fate = 'fine' | 'lost' | 'down' | 'silent' | number;

let notes: Note[];
let fates: Fate[];
let asked: string[];
let getToken: TokenGetter;

function serve(method: string, path: string, text: string) {
  const note = notes.find(({ id }) => path === `/notes/${id}`);
  if (method === 'POST') notes.push({ id: notes.length + 1, text });
  if (path === '/notes') return Response.json(method === 'POST' ? notes.at(-1) : notes);
  if (!note) return Response.json({}, { status: 404 });
  if (method === 'PATCH') note.text = text;
  if (method === 'DELETE') notes = notes.filter((other) => other !== note);
  return Response.json(note);
}

beforeEach(() => {
  [notes, fates, asked] = [[{ id: 1, text: 'old' }], [], []];
  getToken = async () => 'token';
  vi.stubGlobal('fetch', async (path: string, { method, body = '{}' }: { method: string; body?: string }) => {
    asked.push(method);
    const fate = fates.shift() ?? 'fine';
    if (fate === 'silent') return new Promise(() => {});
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
const add = (text: string) =>
  apiCreate('/notes', { text }, getToken, {
    read: () => apiGet<Note[]>('/notes', getToken),
    isIt: (note) => note.text === text,
  });
const edit = (text: string) =>
  apiChange('PATCH', '/notes/1', { text }, getToken, { read: () => apiGet<Note>('/notes/1', getToken) });

describe('a creation', () => {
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

  it('is not sent again while the read keeps failing', async () => {
    fates = ['fine', 'lost', 'down', 500];
    await expect(add('a')).rejects.toThrow(UNREACHABLE);
    await expect(add('a')).rejects.toThrow('Status 500');
    expect(await add('a')).toEqual({ id: 2, text: 'a' });
    expect(texts()).toEqual(['old', 'a']);
  });

  it('is found when a slow server finishes it after the first read', async () => {
    fates = ['fine', 504];
    await expect(add('a')).rejects.toThrow('Status 504');
    notes.push({ id: 2, text: 'a' });
    await add('a');
    expect(texts()).toEqual(['old', 'a']);
  });

  it('stops an edited text once when the earlier one has arrived', async () => {
    fates = ['fine', 'lost', 'down'];
    await expect(add('a')).rejects.toThrow(UNREACHABLE);
    const unseen = vi.fn();
    onTestFinished(watchUnseenWrites(unseen));
    await expect(add('b')).rejects.toThrow(SAVED_EARLIER);
    expect(unseen).toHaveBeenCalled();
    await add('b');
    expect(texts()).toEqual(['old', 'a', 'b']);
  });

  it('sends an edited text when the earlier one has not arrived', async () => {
    fates = ['fine', 'down', 'down'];
    await expect(add('a')).rejects.toThrow(UNREACHABLE);
    await add('b');
    expect(texts()).toEqual(['old', 'b']);
  });

  it('leaves it to the person when the age of an equal record is not known', async () => {
    fates = ['down', 'down', 'down'];
    await expect(add('old')).rejects.toThrow(UNREACHABLE);
    await expect(add('old')).rejects.toThrow(MAYBE_SAVED);
    await add('old');
    expect(texts()).toEqual(['old', 'old']);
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
    expect(await added).toEqual({ id: 2, text: 'a' });
  });

  it('leaves no doubt to the next person', async () => {
    fates = ['fine', 'lost', 'down'];
    await expect(add('a')).rejects.toThrow(UNREACHABLE);
    getToken = async () => 'another';
    expect(await add('a')).toEqual({ id: 3, text: 'a' });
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

it.each([
  [{ a: 'x', b: null, c: 1 }, { a: ' x ', b: '', d: undefined }, true],
  [{ a: [{ id: 1, name: 'x' }] }, { a: [{ id: 1 }] }, true],
  [{ a: [1, 2] }, { a: [1] }, false],
  [{ a: 'x' }, { a: 'X' }, false],
  [{ a: 0 }, { a: null }, false],
  [{}, { a: false }, false],
  [{ a: null }, { a: { b: 1 } }, false],
])('%j holds %j: %s', (stored, sent, expected) => expect(holds(stored, sent)).toBe(expected));
