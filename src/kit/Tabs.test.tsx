import { render } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { Tabs } from './Tabs';

test('the arrow keys change tabs, but not when they go back in the browser', async () => {
  const user = userEvent.setup();
  const onTab = vi.fn();
  render(<Tabs label="Bills" tabs={['open', 'paid'].map((id) => ({ id, label: id }))} active="paid" onTab={onTab} />);
  await user.tab();
  await user.keyboard('{Alt>}{ArrowLeft}{/Alt}{Meta>}{ArrowLeft}{/Meta}');
  expect(onTab).not.toHaveBeenCalled();
  await user.keyboard('{ArrowLeft}');
  expect(onTab).toHaveBeenCalledExactlyOnceWith('open');
});
