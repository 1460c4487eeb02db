import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { isPreviewableAttachment } from '../connections/gmail/use-attachments';
import { Attachments } from '../intake/suggestions/email/Attachments';
import { LocalFilePreview } from './LocalFilePreview';

afterEach(() => vi.restoreAllMocks());

it('a browser without a PDF viewer says that it shows none, instead of an empty frame', async () => {
  Object.defineProperty(navigator, 'pdfViewerEnabled', { value: false, configurable: true });
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('about:blank');
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {});
  const type = 'application/pdf';
  render(<LocalFilePreview file={new File(['%PDF'], 'Offer.pdf', { type })} others={0} onOpenWindow={() => {}} />);
  screen.getByText('Preview not available');

  const file = { part_id: '1', filename: 'Terms.pdf', mime_type: type, size: 4, inline: false };
  render(<Attachments files={[file]} suggestionId={1} getToken={async () => 't'} />);
  await userEvent.click(screen.getByRole('button', { name: /Terms\.pdf/ }));
  screen.getByText('This file cannot be shown here. Open it in a new tab.');

  expect(isPreviewableAttachment({ ...file, attachment_id: '1' } as never)).toBe(false);
  expect(document.querySelector('iframe')).toBeNull();
  Reflect.deleteProperty(navigator, 'pdfViewerEnabled');
});

it('shows the file that was chosen last', async () => {
  vi.spyOn(URL, 'createObjectURL').mockReturnValueOnce('blob:first').mockReturnValueOnce('blob:second');
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {});
  const preview = (name: string) => <LocalFilePreview file={new File([], name)} others={0} onOpenWindow={() => {}} />;
  const { rerender } = render(preview('Receipt.png'));
  await waitFor(() => expect(screen.getByRole<HTMLImageElement>('img').src).toBe('blob:first'));
  rerender(preview('Invoice.png'));
  await waitFor(() => expect(screen.getByRole<HTMLImageElement>('img').src).toBe('blob:second'));
});
