import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';
import { afterEach, expect, it, vi } from 'vitest';
import { docx } from '../../../stand-in/files/make-docx.ts';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { PdfPagesPreview } from './PdfPagesPreview';
import { PinchZoom } from './PinchZoom';
import { usePageImages } from './use-page-images';
import { LocalWordPreview } from './WordPreview';
import { wordToSafeHtml } from './word-html';

// Outside a browser, the converter takes the same bytes under another name.
vi.mock('mammoth', async (original) => {
  const { default: converter } = await original<{ default: typeof import('mammoth') }>();
  const convertToHtml = ({ arrayBuffer }: { arrayBuffer: ArrayBuffer }, options: object) =>
    converter.convertToHtml({ buffer: Buffer.from(arrayBuffer) }, options);
  return { default: { convertToHtml } };
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

it('pages load one at a time up to a failure, and every address is revoked with its document', async () => {
  const revoke = vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {});
  const asked: { name: string; answer: (why?: string) => void }[] = [];
  const fetchOf = (key: string) => (index: number) =>
    new Promise<string>((resolve, reject) => {
      const name = key + index;
      asked.push({ name, answer: (why) => (why ? reject(new Error(why)) : resolve(name)) });
    });
  const answer = (at: number, why?: string) => act(async () => asked[at]?.answer(why));
  const { result, rerender, unmount } = renderHook((key) => usePageImages({ key, count: 3, fetchPage: fetchOf(key) }), {
    initialProps: 'a',
  });
  await answer(0);
  expect(result.current.images).toEqual(['a0']);

  rerender('b');
  expect(result.current.images).toEqual([]);
  await answer(1);
  await answer(2);
  await answer(3, 'Broken');
  expect(result.current).toMatchObject({ images: ['b0'], error: 'Broken' });
  expect(asked.map(({ name }) => name)).toEqual(['a0', 'a1', 'b0', 'b1']);

  unmount();
  expect(revoke.mock.calls.flat()).toEqual(['a0', 'a1', 'b0']);
});

it('a PDF that failed to load is shown after "Try again"', async () => {
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:page');
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {});
  const server = vi
    .fn(async () => Response.json({ page_count: 1 }))
    .mockResolvedValueOnce(new Response('', { status: 500 }));
  vi.stubGlobal('fetch', server);
  const auth = { getToken: async () => 'token' } as unknown as AuthContextValue;
  render(
    <AuthContext value={auth}>
      <PdfPagesPreview fileId={1} filename="Lease.pdf" />
    </AuthContext>,
  );
  fireEvent.click(await screen.findByRole('button', { name: 'Try again' }));
  await screen.findByAltText('Page 1 of Lease.pdf');
});

it('a double tap and a pinch zoom, within limits', () => {
  vi.useFakeTimers();
  render(<PinchZoom>Page</PinchZoom>);
  const page = screen.getByText('Page');
  const fingers = (...places: number[]) => ({ touches: places.map((clientX) => ({ clientX, clientY: 0 })) });
  const tapAfter = (milliseconds: number) => {
    vi.advanceTimersByTime(milliseconds);
    fireEvent.touchStart(page, fingers(0));
    return page.style.transform;
  };
  expect([0, 280, 279, 10, 10].map(tapAfter)).toEqual(['', '', 'scale(1.75)', 'scale(1.75)', '']);

  fireEvent.touchStart(page, fingers(0, 100));
  fireEvent.touchMove(page, fingers(0, 500));
  expect(page.style.transform).toBe('scale(3)');
  fireEvent.click(screen.getByRole('button', { name: 'Reset zoom' }));
  expect(page.style.transform).toBe('');
});

it.each([
  ['Contract.DOC', 'Preview works for .docx. Export as .docx, or upload a PDF.'],
  ['notes.txt', 'Preview works for .docx files.'],
])('the Word preview refuses %s', async (name, why) => {
  const { container } = render(<LocalWordPreview file={new File([''], name)} />);
  await waitFor(() => expect(container.textContent).toContain(why));
});

it.each([
  ['pictures', 'word/media/image1.bmp', 101],
  ['markup', 'word/comments.xml', 21],
])('the Word preview refuses a file with too many %s', async (_, name, megabytes) => {
  const parts = { ...unzipSync(docx(['Terms'])), [name]: new Uint8Array(megabytes * 1024 * 1024) };
  render(<LocalWordPreview file={new File([zipSync(parts, { level: 0 })], 'Offer.docx')} />);
  await screen.findByText('Preview unavailable');
  screen.getByText('This document is too large to preview.');
});

it('the Word preview keeps the sums that Word has worked out', async () => {
  const parts = unzipSync(docx(['The fee is FEE a year.']));
  const field = `</w:t></w:r><w:fldSimple w:instr=" =9*100 \\# &quot;$0&quot; "><w:r><w:t>$900</w:t></w:r></w:fldSimple><w:r><w:t>`;
  const xml = strFromU8(parts['word/document.xml'] as Uint8Array).replace('FEE', field);
  const bytes = zipSync({ ...parts, 'word/document.xml': strToU8(xml) });
  expect(await wordToSafeHtml(bytes.buffer)).toContain('The fee is $900 a year.');
});
