import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { deferred } from '../../tests/deferred';
import { DownloadButton } from './DownloadButton';

it('says that a slow file is on its way, and saves no second one', async () => {
  const file = deferred();
  const onDownload = vi.fn(() => file.promise);
  render(<DownloadButton onDownload={onDownload} />);
  await userEvent.click(screen.getByRole('button', { name: 'Download' }));
  await userEvent.click(screen.getByRole('button', { name: 'Downloading…' }));
  expect(onDownload).toHaveBeenCalledOnce();
  file.resolve();
  await screen.findByRole('button', { name: 'Download' });
});
