import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { FileButton } from './FileButton';

it('takes the same file again, after its upload has failed', async () => {
  const onFiles = vi.fn();
  render(<FileButton label="Upload" onFiles={onFiles} />);
  const file = new File(['W-9'], 'W-9.pdf');
  for (const _ of ['first try', 'second try']) {
    await userEvent.upload(screen.getByLabelText('Upload', { selector: 'input' }), file);
  }
  expect(onFiles.mock.calls).toEqual([[[file]], [[file]]]);
});
