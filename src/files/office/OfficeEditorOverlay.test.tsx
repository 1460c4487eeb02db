import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { fakeOfficeEditor } from '../../../tests/office-editor';
import { TEST_ORIGIN } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { OfficeEditorOverlay } from './OfficeEditorOverlay';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Opens the editor on version 1 of a file that has `versions`. */
function edit(versions: { id: number }[]) {
  const editors = fakeOfficeEditor();
  const config = { documentServerApiScript: `${TEST_ORIGIN}/stand-in/outside.js` };
  /** The times of the forced saves, which all fail. */
  const forcedSaves: number[] = [];
  vi.stubGlobal('fetch', async (path: string) => {
    if (!path.includes('forcesave')) return Response.json(path.endsWith('/versions') ? versions : config);
    forcedSaves.push(Date.now());
    return Response.json({ detail: 'It is locked.' }, { status: 423 });
  });
  const [onClose, onSaved] = [vi.fn(), vi.fn()];
  render(
    <AuthContext value={{ getToken: async () => 't' } as unknown as AuthContextValue}>
      <OfficeEditorOverlay fileId={1} filename="NDA.docx" onClose={onClose} onSaved={onSaved} />
    </AuthContext>,
  );
  return { editors, forcedSaves, onClose, onSaved };
}

it('opens no editor over a colleague’s newer version, to which "Done" leads', async () => {
  const { editors, onSaved } = edit([{ id: 2 }, { id: 1 }]);
  await screen.findByText(/^This document has a newer version now/);
  expect(editors.size).toBe(0);
  await userEvent.click(screen.getByRole('button', { name: 'Done' }));
  expect(onSaved).toHaveBeenCalledOnce();
});

it('can be closed when the edits can’t be saved, and says what that may cost', async () => {
  const { editors, onClose, onSaved } = edit([{ id: 1 }]);
  await screen.findByText('Edits save when you click Done');
  expect(screen.queryByText('Close anyway')).toBeNull();
  await userEvent.click(screen.getByRole('button', { name: 'Done' }));
  expect((await screen.findByRole('alert')).textContent).toBe('It is locked.The latest changes may not be stored.');
  expect(onClose).not.toHaveBeenCalled();
  await userEvent.click(screen.getByRole('button', { name: 'Close anyway' }));
  expect(onClose).toHaveBeenCalledOnce();
  expect(onSaved).toHaveBeenCalledOnce();
  expect(editors.size).toBe(0);
});

it.each([
  ['at once when nothing was typed', { isTyped: false, after: 0 }],
  ['once the editor has sent what was typed', { isTyped: true, after: 300 }],
])('stores the edits %s', async (_, { isTyped, after }) => {
  const { editors, forcedSaves } = edit([{ id: 1 }]);
  await screen.findByText('Edits save when you click Done');
  vi.useFakeTimers();
  if (isTyped) for (const editor of editors) editor.type();
  const pressed = Date.now();
  fireEvent.click(screen.getByRole('button', { name: 'Done' }));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(forcedSaves).toEqual([pressed + after]);
});

it('says that the editor has not sent what was typed, before a next "Done" stores the rest', async () => {
  const { editors, forcedSaves } = edit([{ id: 1 }]);
  await screen.findByText('Edits save when you click Done');
  vi.useFakeTimers();
  for (const editor of editors) {
    editor.canSend = false;
    editor.type();
  }
  /** Gives what is said after a press, and how often a save was asked for by then. */
  async function pressDone() {
    fireEvent.click(screen.getByRole('button', { name: 'Done' }));
    await vi.advanceTimersByTimeAsync(10_000);
    return [screen.getByRole('alert').textContent, forcedSaves.length];
  }
  const unsent = expect.stringMatching(/^The editor hasn't sent your latest changes\. .* try again\./);
  expect(await pressDone()).toEqual([unsent, 0]);
  expect(await pressDone()).toEqual([expect.stringMatching(/^It is locked\./), 1]);
  // More may have been typed since.
  expect(await pressDone()).toEqual([unsent, 1]);
  // The server comes back, and is away again for the next words.
  for (const editor of editors) {
    editor.canSend = true;
    editor.type();
    await vi.advanceTimersByTimeAsync(1000);
    editor.canSend = false;
    editor.type();
  }
  expect(await pressDone()).toEqual([unsent, 1]);
});

it('shows an error of the editor without its markup', async () => {
  const { editors } = edit([{ id: 1 }]);
  await screen.findByText('Edits save when you click Done');
  for (const editor of editors) editor.fail('External error.<br>Database connection error.');
  await screen.findByText('External error. Database connection error.');
});
