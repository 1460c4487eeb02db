import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { fakeOfficeEditor } from '../../../tests/office-editor';
import { TEST_ORIGIN } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { OfficeEditorOverlay } from './OfficeEditorOverlay';

afterEach(() => vi.unstubAllGlobals());

it('can be closed when the edits can’t be saved, and says what that may cost', async () => {
  const editors = fakeOfficeEditor();
  const config = { documentServerApiScript: `${TEST_ORIGIN}/stand-in/outside.js` };
  vi.stubGlobal('fetch', async (path: string) =>
    path.includes('forcesave') ? Response.json({ detail: 'It is locked.' }, { status: 423 }) : Response.json(config),
  );
  const [onClose, onSaved] = [vi.fn(), vi.fn()];
  render(
    <AuthContext value={{ getToken: async () => 't' } as unknown as AuthContextValue}>
      <OfficeEditorOverlay fileId={1} filename="NDA.docx" {...{ onClose, onSaved }} />
    </AuthContext>,
  );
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
