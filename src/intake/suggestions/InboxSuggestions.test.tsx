import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { InboxSuggestions } from './InboxSuggestions';

afterEach(() => vi.unstubAllGlobals());

it('offers the second bill of a mail once the first is added', async () => {
  const billOf = (id: number, summary: string) => ({
    id,
    summary,
    group_key: 'mail',
    kind: 'bill',
    proposed: { supplier_id: 4, amount: 90 },
    needs_access: false,
    one_click: true,
    has_attachment: false,
  });
  let suggestions = [billOf(1, 'March bill'), billOf(2, 'April bill')];
  vi.stubGlobal('fetch', async (path: string) => {
    if (path === '/inbox/suggestions') return Response.json({ suggestions });
    if (!path.endsWith('/approve')) return Response.json({});
    suggestions = suggestions.slice(1);
    return Response.json({ result_type: 'bill', result_id: 8 });
  });
  const ignore = () => {};
  render(
    <InboxSuggestions
      getToken={async () => 'token'}
      viewer={{ id: '1', name: 'Ana Lind' }}
      teamMembers={[]}
      viewerRole="Administrator"
      onAdded={ignore}
      onOpenRecord={ignore}
      onConnectGoogle={ignore}
    />,
  );
  const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));
  await press('Review March bill');
  await press('Add');
  await press('Done');
  await screen.findByText('Added');
  fireEvent.focus(window);
  await screen.findByRole('button', { name: 'Review April bill' });
  expect(screen.queryByText('Added')).toBeNull();
});
