import { fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { PdfCoverEditor } from './PdfCoverEditor';

vi.mock('../../files/preview/page-api', () => ({
  getPageInfo: async () => ({ page_count: 0 }),
  fetchPageImage: async () => 'blob:page',
}));
const savePdfEdits = vi.hoisted(() => vi.fn(async () => ({ id: 8 })));
vi.mock('./pdf-edit-api', () => ({ savePdfEdits }));
afterEach(() => vi.restoreAllMocks());

it('saves a cover from within the page, where it is no dialog and has no Cancel', async () => {
  const getToken = async () => 'token';
  const calls: unknown[] = [];
  render(
    <AuthContext value={{ getToken } as unknown as AuthContextValue}>
      <PdfCoverEditor
        variant="inline"
        fileId={7}
        filename="a.pdf"
        onSaved={(id) => calls.push(id)}
        onClose={() => calls.push('closed')}
      />
    </AuthContext>,
  );
  const sheet = (await screen.findByAltText('Page 1')).parentElement as HTMLElement;
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(screen.queryByText('Cancel')).toBeNull();

  vi.spyOn(sheet, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 200, 400));
  fireEvent.pointerDown(sheet, { clientX: 100, clientY: 100 });
  fireEvent.pointerMove(sheet, { clientX: 300, clientY: 200, buttons: 1 });
  fireEvent.pointerUp(sheet);
  fireEvent.click(screen.getByText('Save'));
  await vi.waitFor(() => expect(calls).toEqual([8, 'closed']));
  const covers = [{ page: 0, x: 50, y: 25, width: 50, height: 25 }];
  expect(savePdfEdits).toHaveBeenCalledWith(7, 7, { covers, texts: [] }, getToken);
});
