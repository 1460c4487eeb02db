/*
 * Tests the draft edits, the signer suggestions and the conversion into what is saved, all as
 * plain functions without rendering or a server. An edit takes a draft and returns one, so calls
 * are chained, as in `removeRecipient(kim)(all)`. Most tests build a draft with `draftWith`, apply
 * edits and compare the result through `owners`.
 */
import { describe, expect, test } from 'vitest';
import type { AssigneeSuggestion, SignatureField, SignatureRequest } from '../signature-records';
import { applySuggestion } from './assignees';
import {
  addRecipient,
  type Draft,
  draftOf,
  giveField,
  keysOf,
  moveField,
  newRecipient,
  placeField,
  removeField,
  removeRecipient,
  resizeField,
  set,
  signerIndexOf,
} from './draft';
import { changesOf } from './sending';

/**
 * Lee has no name on purpose, so that messages have to fall back to the email address.
 */
const [KIM, LEE] = [
  { name: 'Kim', email: 'kim@x.co' },
  { name: '', email: 'lee@x.co' },
];
/**
 * Positions and sizes are on a scale where the page ends at 100, as the limits tested below show.
 */
const BOX = { request_file_id: 7, page: 0, x: 10, y: 10, width: 20, height: 3, field_type: 'signature' } as const;

/**
 * A field's place in the list becomes its id, and so its key: the first is `saved-0`. Both spreads
 * come last, so a test states only what differs from the defaults.
 */
function draftWith(fields: Partial<SignatureField>[], request: Partial<SignatureRequest> = {}) {
  const placed = fields.map((field, id) => ({ ...BOX, id, ...field }));
  const documents = [{ id: 7, filename: 'a.pdf', page_count: 1, fields: placed }];
  return draftOf({ id: 1, subject: 'Sign', signers: [KIM, LEE], documents, ...request }, '');
}
/**
 * Sums up each field as its key and its signer's number counted from 1, in draft order:
 * `saved-0:2` belongs to the second signer.
 */
const owners = (draft: Draft) => draft.fields.map((field) => `${field.key}:${signerIndexOf(draft, field) + 1}`);

test('a request without named signers opens with its addressee, and fields go to the nearest row', () => {
  expect(draftWith([], { signers: [{}], to_name: 'Jo' }).recipients).toMatchObject([{ name: 'Jo', email: '' }]);
  // With two signers, position 3 is brought down to 2 and position 0 up to 1.
  expect(owners(draftWith([{ signer_position: 3 }, { signer_position: 0 }]))).toEqual(['saved-0:2', 'saved-1:1']);
});

test('the fields of a removed signer go to who takes their place, or is left', () => {
  const signers = [KIM, LEE, { name: 'Max', email: 'max@x.co' }];
  const all = draftWith([{}, { signer_position: 2 }, { signer_position: 3 }], { signers, routing: 'parallel' });
  const [kim = '', lee = '', max = ''] = keysOf(all.recipients);
  const withoutKim = removeRecipient(kim)(all);
  // Lee moves up to row 1 and takes over Kim's field beside her own; Max becomes number 2.
  expect(owners(withoutKim)).toEqual(['saved-0:1', 'saved-1:1', 'saved-2:2']);
  expect(withoutKim).toMatchObject({ routing: 'parallel', activeKey: lee });
  expect(owners(removeRecipient(lee)(all))).toEqual(['saved-0:1', 'saved-1:2', 'saved-2:2']);
  // Nobody follows Max, so his field falls to Lee, the only one left. Routing is cleared along
  // with it, as one signer has no order.
  const lastOne = removeRecipient(max)(withoutKim);
  expect(owners(lastOne)).toEqual(['saved-0:1', 'saved-1:1', 'saved-2:1']);
  expect(lastOne.routing).toBeUndefined();
  const withNina = addRecipient(newRecipient('Nina'))(all);
  // Kim's field goes to Nina, who had none and is now third, rather than to Lee, who moves up to
  // first.
  expect(owners(removeRecipient(kim)(withNina))).toEqual(['saved-0:3', 'saved-1:1', 'saved-2:2']);
});

test('a field stays on its page and keeps a usable size', () => {
  const draft = placeField({ key: 'new', type: 'signature', page: 0, x: 99, y: 99 })(draftWith([{}]));
  // The new signature is 26 wide, so x stops at 100 − 26 = 74; y stops at 96.6, which leaves 3.4
  // for its height.
  expect(draft.fields[1]).toMatchObject({ x: 74, y: 96.6, width: 26 });
  const moved = moveField('saved-0', 70, 120)(draft);
  // The saved field is 3 high, so y 120 becomes 97, while x 70 fits with its width of 20.
  expect(moved.fields[0]).toMatchObject({ x: 70, y: 97 });
  // From x 70 just 30 remain to the edge, so a width of 99 becomes 30. A height of 0 is raised to
  // 1.2.
  expect(resizeField('saved-0', 99, 0)(moved).fields[0]).toMatchObject({ x: 70, width: 30, height: 1.2 });
});

describe('a suggestion of signers', () => {
  const asked = draftWith([
    { page: 1 },
    { y: 50 },
    { field_type: 'name' },
    { page: 1, y: 20 },
    { y: 21, field_type: 'date' },
  ]);
  // The question always concerns `asked`, while `now` may be a later draft, which imitates edits
  // made while the answer was awaited.
  const apply = (answer: AssigneeSuggestion | null, now = asked) =>
    applySuggestion(asked.fields, keysOf(asked.recipients), answer)(now);

  // None of these answers is usable: none came, the source isn't the model, both lists are empty,
  // or index 9 matches none of the five fields.
  test.each<AssigneeSuggestion | null>([
    null,
    { source: 'rules', assignments: [{ index: 0, signer_position: 2 }] },
    { source: 'model', kept: [], assignments: [] },
    { source: 'model', kept: [{ index: 9 }] },
  ])('%j falls back to the rotation, each type by itself from the first page on', (answer) => {
    // By page and height the signatures run `saved-1`, `saved-0`, `saved-3`, which gives signers
    // 1, 2, 1. The only date starts its own turn at 1, and the name field isn't rotated.
    expect(owners(apply(answer))).toEqual(['saved-0:2', 'saved-1:1', 'saved-2:1', 'saved-3:1', 'saved-4:1']);
  });

  const placeNew = placeField({ key: 'new', type: 'text', page: 0, x: 8, y: 8 });

  test('drops the fields that it leaves out, and keeps what was done meanwhile', () => {
    const now = placeNew(moveField('saved-1', 33, 44)(removeField('saved-3')(asked)));
    // Position 5 is brought down to 2, index 3 names a field removed since, and index 0 without a
    // position goes to signer 1. The result follows the order of the answer, with the new field at
    // the end.
    const kept = [{ index: 1, signer_position: 5, field_type: 'date' as const }, { index: 3 }, { index: 0 }];
    const draft = apply({ source: 'model', kept }, now);
    expect(owners(draft)).toEqual(['saved-1:2', 'saved-0:1', 'new:1']);
    expect(draft.fields[0]).toMatchObject({ x: 33, y: 44, field_type: 'date' });
  });

  // Here the edits precede the question, so `saved-1` and `new` are among the fields asked about.
  // They stay although the answer omits them, because they no longer count as found.
  test('keeps the fields that were placed or moved by hand before it was asked for', () => {
    const draft = placeNew(moveField('saved-1', 33, 44)(asked));
    const suggest = applySuggestion(draft.fields, keysOf(draft.recipients), { source: 'model', kept: [{ index: 0 }] });
    expect(owners(suggest(draft))).toEqual(['saved-0:1', 'saved-1:1', 'new:1']);
  });

  test('drops what it leaves out also after an earlier suggestion', () => {
    const kept = [{ index: 1 }, { index: 0 }];
    // The fallback had given `saved-0` to signer 2. It now goes to 1, which shows that a rotated
    // signer doesn't count as chosen by hand.
    expect(owners(apply({ source: 'model', kept }, apply(null)))).toEqual(['saved-1:1', 'saved-0:1']);
  });

  // In the second case `saved-3` stays although the answer leaves it out, since its signer was
  // chosen by hand, and `saved-0` stays with Lee although an entry without a position would mean
  // Kim.
  test.each<[AssigneeSuggestion | null, string[]]>([
    [null, ['saved-0:2', 'saved-1:1', 'saved-2:1', 'saved-3:1', 'saved-4:1', 'new:2']],
    [{ source: 'model', kept: [{ index: 0 }, { index: 1 }] }, ['saved-0:2', 'saved-1:1', 'saved-3:1', 'new:2']],
  ])('leaves the signers that were chosen by hand meanwhile, and new fields (%j)', (answer, signers) => {
    const [kim = '', lee = ''] = keysOf(asked.recipients);
    // The last field went to Lee and back to Kim, which is a choice too.
    const choices = [giveField('saved-0', lee), placeNew, giveField('saved-3', lee), giveField('saved-3', kim)];
    const now = choices.reduce((draft, choose) => choose(draft), asked);
    expect(owners(apply(answer, now))).toEqual(signers);
  });

  test('changes nothing once the new signer has been removed', () => {
    const now = removeRecipient(asked.recipients[1]?.key ?? '')(asked);
    // `toBe` demands the very same object, not an equal copy.
    expect(apply(null, now)).toBe(now);
  });
});

describe('what is saved', () => {
  // The second draft has no fields either, yet the complaint is about routing, so that check comes
  // first.
  test.each<[Partial<SignatureRequest>, string]>([
    [{ signers: [] }, 'Add at least one recipient'],
    [{}, 'Choose whether recipients sign in order or everyone at once'],
    [{ routing: 'parallel' }, 'Give each recipient at least one field: Kim, lee@x.co'],
  ])('%j is refused', (request, why) => expect(() => changesOf(draftWith([], request), '')).toThrow(why));

  test('the subject and the note go out as they were typed, with a copy to the sender', () => {
    const draft = draftWith([{}, { signer_position: 2 }], { routing: 'parallel', cc: 'a@x.co' });
    const typed = set({ subject: 'Lease 2027', note: '<p>By <b>Friday</b>, please</p>', copySelf: true })(draft);
    expect(changesOf(typed, 'me@x.co')).toMatchObject({
      subject: 'Lease 2027',
      message: '<p>By <b>Friday</b>, please</p>',
      cc: 'a@x.co, me@x.co',
    });
  });

  test('a blank row is no signer and keeps no field, and the own address is copied once', () => {
    const signers = [{ name: ' ' }, KIM, { name: ' ' }];
    const request = { signers, routing: 'parallel' as const, cc: 'a@x.co;me@x.co b@x.co' };
    const fields = [{ signer_position: 2 }, { field_type: 'text' as const, signer_position: 3 }];
    const draft = { ...draftWith(fields, request), copySelf: true };
    // The text field belongs to the blank third row, so saving is refused rather than the field
    // being dropped.
    expect(() => changesOf(draft, '')).toThrow('Name signer 3, or give their fields to somebody else');
    const changes = changesOf(giveField('saved-1', draft.recipients[1]?.key ?? '')(draft), 'ME@x.co');
    expect(changes).toMatchObject({
      signers: [KIM],
      to_email: KIM.email,
      routing: undefined,
      cc: 'a@x.co, me@x.co, b@x.co',
    });
    expect(changes.fields).toEqual([
      { ...BOX, required: true, label: '', section: '', signer_position: 1 },
      { ...BOX, field_type: 'text', required: false, label: '', section: '', signer_position: 1 },
    ]);
  });
});
