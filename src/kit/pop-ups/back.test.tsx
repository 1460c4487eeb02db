import { render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { BACK_ON_FIRST_PAGE } from '../../lib/leaving';
import { Dialog } from './Dialog';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isMobileBuild: true }));

function Page() {
  const [isOpen, setIsOpen] = useState(true);
  return isOpen && <Dialog title="More" onClose={() => setIsOpen(false)} />;
}

it('closes what is open on the first page of the phone app, and leaves the next press to the app', async () => {
  const isFree = () => window.dispatchEvent(new Event(BACK_ON_FIRST_PAGE, { cancelable: true }));
  render(<Page />);
  expect(isFree()).toBe(false);
  await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(isFree()).toBe(true);
});
