import { expect, it, vi } from 'vitest';
import { addComment, editComment } from './comment-api';
import { type ApiComment, toPlatformComment } from './comment-list';

const comment: ApiComment = {
  id: 5,
  subject_type: 'work',
  subject_id: 12,
  subject_name: 'Mugs',
  author: 'Ana',
  author_user_id: 7,
  at: '2026-05-04T10:00:00Z',
  body: 'Done?',
  mentions: ['Ben'],
};

it.each([
  ['names its work where several stand together', {}, 'live-12', 'Mugs'],
  ['belongs to the record at hand', { subject_name: undefined }, 'live-3', undefined],
  ['of a bill names nothing', { subject_type: 'bill' }, 'live-3', undefined],
] as const)('a comment %s', (_, changes, workId, workName) => {
  expect(toPlatformComment({ ...comment, ...changes }, 'live-3')).toMatchObject({ workId, workName });
});

it('a comment may have lost its author', () => {
  const sparse = { ...comment, author: null, author_user_id: null, mentions: null };
  expect(toPlatformComment(sparse)).toMatchObject({ author: '—', authorUserId: null, mentions: [] });
});

it.each([
  ['new', (mentions: string[]) => addComment('work', 12, 'Done?', async () => 'token', mentions)],
  ['edited', (mentions: string[]) => editComment(5, 'Done?', async () => 'token', mentions)],
])('a %s comment reaches those whom it names', async (_, send) => {
  toPlatformComment(comment);
  const sent: unknown[] = [];
  vi.stubGlobal('fetch', async (_path: string, ask?: RequestInit) => {
    if (ask?.body) sent.push(JSON.parse(String(ask.body)));
    return Response.json(ask?.body ? comment : []);
  });
  await send(['Ben']);
  vi.unstubAllGlobals();
  expect(sent).toEqual([{ body: 'Done?', mentions: ['Ben'] }]);
});
