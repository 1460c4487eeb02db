/*
 * Renders the record page's shell, history list and copy button, and drives them with clicks,
 * keys, touches and fake time. The shell picks its layout through `matchMedia`, which is stubbed
 * here to answer from the shared `width`; `resize` changes that width and notifies the watchers.
 * Each test starts at 1000 px, below the shell's limit of 1279 px, so the details open in a drawer
 * until a test widens the window.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { setShownOrganization } from '../../lib/requests/current-organization';
import { CopyRecordLinkButton } from './CopyRecordLinkButton';
import { DetailActivityList } from './DetailActivityList';
import { DetailSplitShell } from './DetailSplitShell';

let width = 1000;
const watchers = new Set<() => void>();
/**
 * `width` must change before the watchers run, because `matches` is worked out at the moment
 * `matchMedia` is called. `act` lets React finish rendering before the next assertion.
 */
const resize = (to: number) =>
  act(() => {
    width = to;
    for (const changed of watchers) changed();
  });
beforeEach(() => {
  width = 1000;
  // The limit is read out of the query: `(max-width: 1279px)` matches at 1000 px but not at 1400
  // px. A query without `max-width` compares with `NaN` and so never matches.
  vi.stubGlobal('matchMedia', (query: string) => ({
    matches: width <= Number(/max-width: (\d+)px/.exec(query)?.[1]),
    addEventListener: (_: string, changed: () => void) => watchers.add(changed),
    removeEventListener: (_: string, changed: () => void) => watchers.delete(changed),
  }));
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function Page() {
  const [tab, setTab] = useState('activity');
  const tabs = [
    { id: 'activity', label: 'Activity' },
    { id: 'files', label: 'Files', count: 0 },
  ];
  return (
    <DetailSplitShell
      backLabel="Bills"
      onBack={vi.fn()}
      title="B-7"
      docName="b-7.pdf"
      preview="Paper"
      tabs={tabs}
      activeTab={tab}
      onTab={setTab}
      sidebarBody={`All ${tab}`}
    />
  );
}
const touches = (clientX: number, clientY = 0) => ({ touches: [{ clientX, clientY }] });
const drawer = () => screen.queryByRole('dialog', { name: 'B-7 details' });

test('where there is no room for it, the side column opens in a drawer', async () => {
  const user = userEvent.setup();
  render(<Page />);
  expect(screen.queryByRole('tab')).toBeNull();
  await user.click(screen.getByRole('button', { name: 'Details' }));
  expect(drawer()).toBeTruthy();
  expect(document.body.style.overflow).toBe('hidden');
  await user.click(screen.getByRole('tab', { name: 'Activity' }));
  // The first tab has the focus, so the left arrow wraps round to the last one. That tab's name
  // includes its count, even at 0.
  await user.keyboard('{ArrowLeft}');
  expect(document.activeElement).toBe(screen.getByRole('tab', { name: 'Files 0', selected: true }));
  expect(screen.getByRole('tabpanel', { name: 'Files' }).textContent).toBe('All files');
  await user.keyboard('{Escape}');
  expect(drawer()).toBeNull();
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Details' }));

  await user.keyboard('{Enter}');
  resize(1400);
  expect(drawer()).toBeNull();
  expect(document.body.style.overflow).toBe('');
  expect(screen.getByRole('tabpanel')).toBeTruthy();
  // Widening has reset the open state, so the drawer stays closed when the window is narrow again.
  resize(1000);
  expect(drawer()).toBeNull();
});

// The drawer closes from 90 px on, even if the finger slips 44 px vertically on the way.
test.each([
  [89, 8, true],
  [90, 8, false],
  [90, 44, false],
])('a finger that pushes the drawer %i px, and slips %i px, leaves it open: %j', async (distance, slip, staysOpen) => {
  render(<Page />);
  await userEvent.click(screen.getByRole('button', { name: 'Details' }));
  const sheet = drawer() as HTMLElement;
  fireEvent.touchStart(sheet, touches(100));
  fireEvent.touchMove(sheet, touches(100 + distance, slip));
  expect(sheet.style.transform).toBe(`translateX(${distance}px)`);
  // A move with two fingers must not count. Otherwise the first finger, now at 300, would be 200
  // px along and would close the drawer in the 89 px case too.
  fireEvent.touchMove(sheet, { touches: [...touches(300).touches, ...touches(20).touches] });
  fireEvent.touchEnd(sheet);
  expect(drawer() !== null).toBe(staysOpen);
  expect(drawer()?.style.transform ?? '').toBe('');
});

test('a thumb that scrolls the drawer does not close it, however far it drifts sideways', async () => {
  render(<Page />);
  await userEvent.click(screen.getByRole('button', { name: 'Details' }));
  const sheet = drawer() as HTMLElement;
  fireEvent.touchStart(sheet, touches(100));
  // The first move goes 5 px sideways but 40 px down, which makes the gesture a scroll. The finger
  // then ends 140 px to the side, past the closing distance, without moving the drawer.
  fireEvent.touchMove(sheet, touches(105, 40));
  fireEvent.touchMove(sheet, touches(240, 60));
  expect(sheet.style.transform).toBe('');
  fireEvent.touchEnd(sheet);
  expect(drawer()).toBe(sheet);
});

test('one e-mail at a time shows what was sent', async () => {
  const user = userEvent.setup();
  const email = (id: string) => ({
    id,
    kind: 'email_sent',
    label: `Sent ${id}`,
    detail: JSON.stringify({ to: ['a@x.co', 'b@x.co'], subject: `About ${id}` }),
  });
  render(
    <DetailActivityList
      items={[email('1'), email('2'), { id: '3', kind: 'email_sent', label: 'Sent 3', detail: 'By post' }]}
    />,
  );
  expect(screen.getByText('By post')).toBeTruthy();
  await user.click(screen.getByRole('button', { name: 'Sent 1 Details' }));
  expect(screen.getByText('a@x.co, b@x.co')).toBeTruthy();
  expect(screen.queryByText('Cc')).toBeNull();
  await user.click(screen.getByRole('button', { name: 'Sent 2 Details' }));
  expect(screen.queryByText('About 1')).toBeNull();
  await user.click(screen.getByRole('button', { name: 'Sent 2 Hide', expanded: true }));
  expect(screen.queryByText('About 2')).toBeNull();
});

test('a copied link says so for two seconds', async () => {
  vi.useFakeTimers();
  // The first copy is refused and later ones succeed, so the button must keep saying "Share" once
  // before it says "Copied".
  const writeText = vi.fn().mockRejectedValueOnce(new Error('No permission')).mockResolvedValue(undefined);
  vi.stubGlobal('navigator', { clipboard: { writeText } });
  setShownOrganization({ id: 5 });
  // The shown organization outlives the component, so it is cleared even when the test fails.
  onTestFinished(() => setShownOrganization(null));
  render(<CopyRecordLinkButton kind="bill" id={7} />);
  const button = screen.getByRole('button');
  // The async `act` lets the clipboard promise settle before the label is read.
  const press = () => act(async () => button.click());
  await press();
  expect(button.textContent).toBe('Share');
  await press();
  expect(writeText).toHaveBeenLastCalledWith(`${location.origin}/app/money?section=bills&bill=live-7&org=5`);
  expect(button.textContent).toBe('Copied');
  await act(async () => vi.advanceTimersByTime(2000));
  expect(button.textContent).toBe('Share');
});
