import { fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import type { RequestDocument } from '../signature-records';
import { draftOf } from './draft';
import { FieldsView } from './FieldsView';

const box = { request_file_id: 7, page: 0, x: 10, y: 10, width: 20, height: 3 };
const fields = [{ ...box, id: 1, field_type: 'name' as const, label: 'By', section: "For Ana's Studio" }];
const first = { id: 7, filename: 'a.pdf', page_count: 1, fields };
const signers = [{ name: 'Kim' }, { name: 'Lee' }];

function Fields({ documents }: { documents: RequestDocument[] }) {
  const [draft, setDraft] = useState(() => draftOf({ id: 1, signers, documents }, ''));
  return <FieldsView draft={draft} documents={documents} onEdit={setDraft} imageOf={() => undefined} />;
}

test('a person who is chosen gets the next field, and takes one only after it was pressed', async () => {
  const user = userEvent.setup();
  render(<Fields documents={[first]} />);
  screen.getByText("Kim · “By” · For Ana's Studio · Page 1 · Optional");
  const sheet = screen.getByRole('region', { name: 'Pages' });
  vi.spyOn(sheet.querySelector('[data-sheet]') ?? sheet, 'getBoundingClientRect').mockReturnValue(
    new DOMRect(0, 0, 600, 800),
  );
  const press = (name: string | RegExp) => user.click(screen.getAllByRole('button', { name })[0] ?? sheet);
  const counts = () => screen.getAllByRole('button', { name: /^(Kim|Lee) \d/ }).map((chip) => chip.textContent);
  const drag = (name: string, clientX: number) => {
    const handle = within(sheet).getByRole('button', { name });
    fireEvent.pointerDown(handle, { clientX: 0, clientY: 0 });
    fireEvent.pointerMove(window, { clientX, clientY: 0, buttons: 1 });
    fireEvent.pointerUp(window);
    fireEvent.click(handle, { detail: 1 });
  };

  await press('Signature');
  await press(/^Lee/);
  await press('Date');
  expect(counts()).toEqual(['Kim2', 'Lee1']);

  drag('Signature', 60);
  drag('Resize field', 60);
  await press(/^Lee/);
  expect(counts()).toEqual(['Kim2', 'Lee1']);

  drag('Signature', 1);
  await press(/^Lee/);
  expect(counts()).toEqual(['Kim1Give', 'Lee2']);
  await press('Remove field');
  expect(counts()).toEqual(['Kim1', 'Lee1']);
});

test('each document shows only its own fields', async () => {
  const second = { ...first, id: 8, filename: 'b.pdf', fields: [{ ...box, id: 2, field_type: 'email' as const }] };
  render(<Fields documents={[first, second]} />);
  const fieldsOnPage = () =>
    within(screen.getByRole('region', { name: 'Pages' }))
      .getAllByRole('button')
      .map((one) => one.textContent);
  expect(fieldsOnPage()).toEqual(['Name']);
  await userEvent.click(screen.getByRole('button', { name: /^2\. b\.pdf/ }));
  expect(fieldsOnPage()).toEqual(['Email']);
});

test('a field is optional while its box is ticked', async () => {
  render(<Fields documents={[first]} />);
  const isOptional = () => screen.queryByText(/· Optional$/) !== null;
  expect(isOptional()).toBe(true);
  await userEvent.click(screen.getByRole('checkbox', { name: 'Optional' }));
  expect(isOptional()).toBe(false);
});
