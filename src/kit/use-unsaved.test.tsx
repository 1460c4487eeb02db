/*
 * Tests what happens to unsaved work when somebody leaves by Back, Escape, a press beside a
 * dialog, a link or the browser itself. Dialogs, drawers and whole screens are rendered with a
 * `ConfirmHost`, which shows the question. The tests run on the real history of the test window,
 * where Back takes effect later, so addresses are waited for and not read at once.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Activity, useState } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { browserAsks } from '../../tests/question';
import { openInWorkspace, writeAddress } from '../lib/address-bar';
import { SecondaryButton } from './Button';
import { ConfirmHost } from './pop-ups/ConfirmHost';
import { Dialog } from './pop-ups/Dialog';
import { Drawer } from './pop-ups/Drawer';
import { FormDialog } from './pop-ups/FormDialog';
import { useUnsaved } from './use-unsaved';

/**
 * Stands for whatever else listens to `popstate`, so its calls show which turns of the history
 * reach the rest of the page.
 */
const onTurn = vi.fn();
const path = () => window.location.pathname;
/** Presses Back, and waits until the browser has come to rest. */
async function goBack() {
  window.history.back();
  // A check that nothing has changed would pass at once, before the browser had acted. The pause
  // makes such a check mean something.
  await new Promise((rest) => setTimeout(rest, 20));
}
/** Back and its undoing take the browser some turns. */
const comesTo = (place: string) => vi.waitFor(() => expect(path()).toBe(place));
const asks = () => screen.queryByRole('alertdialog', { name: 'Leave without saving?' }) !== null;
/**
 * `findByRole` rejects when no such button appears, so each answer also proves that the question
 * was asked.
 */
const answer = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));

// Leaves '/before' beneath '/here', so that Back has somewhere to go inside the page. Vitest runs
// the returned function after each test.
beforeEach(() => {
  writeAddress('/before', 'push');
  writeAddress('/here', 'push');
  onTurn.mockClear();
  window.addEventListener('popstate', onTurn);
  return () => window.removeEventListener('popstate', onTurn);
});

type DialogState = Partial<Record<'isUnsaved' | 'isFirm' | 'busy', boolean>>;
function Page({ dialog }: { dialog: DialogState }) {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <>
      {isOpen && <Dialog title="New invoice" onClose={() => setIsOpen(false)} {...dialog} />}
      <ConfirmHost />
    </>
  );
}
const isOpen = () => screen.queryByRole('dialog', { name: 'New invoice' }) !== null;

/**
 * The dialog's parent element is what lies beside it, so the press goes there.
 */
const BACKDROP = () => userEvent.click(screen.getByRole('dialog').parentElement as HTMLElement);
const ESCAPE = () => userEvent.keyboard('{Escape}');

// 'asks' means that the dialog stays open beneath the question, and 'stays' that nothing visible
// happens. With unsaved work "×" closes without a question, while Escape asks. A firm dialog
// ignores Escape but still asks on Back, and a busy one refuses even Back.
it.each<[string, DialogState, 'closes' | 'asks' | 'stays', () => Promise<unknown>]>([
  ['Back', {}, 'closes', goBack],
  ['Escape', {}, 'closes', ESCAPE],
  ['Back', { isUnsaved: true }, 'asks', goBack],
  ['Escape', { isUnsaved: true }, 'asks', ESCAPE],
  ['a press beside it', { isUnsaved: true }, 'asks', BACKDROP],
  ['"×"', { isUnsaved: true }, 'closes', () => answer('Close')],
  ['Back', { isFirm: true }, 'asks', goBack],
  ['Escape', { isFirm: true }, 'stays', ESCAPE],
  ['a press beside it', { isFirm: true }, 'stays', BACKDROP],
  ['Back', { isUnsaved: true, busy: true }, 'stays', goBack],
])('%s at a dialog that is %o: it %s, and the page stays', async (_, dialog, outcome, leave) => {
  render(<Page dialog={dialog} />);
  await leave();
  const wanted = { isOpen: outcome !== 'closes', asks: outcome === 'asks' };
  await vi.waitFor(() => expect({ isOpen: isOpen(), asks: asks() }).toEqual(wanted));
  if (outcome === 'asks') {
    await answer('Cancel');
    expect(isOpen()).toBe(true);
    // Leaving a second time shows that Cancel has not used up the question.
    await leave();
    await answer('Leave');
    expect(isOpen()).toBe(false);
  }
  // Back at a dialog concerns only the dialog, so the address ends where it was and `onTurn` hears
  // nothing.
  await comesTo('/here');
  expect(onTurn).not.toHaveBeenCalled();
});

it('asks before Escape or a press beside it closes a drawer with unsaved work', async () => {
  const onClose = vi.fn();
  render(
    <>
      <Drawer open title="Payment" closeLabel="Close payment" isUnsaved onClose={onClose}>
        Half typed
      </Drawer>
      <ConfirmHost />
    </>,
  );
  await ESCAPE();
  await answer('Cancel');
  // Unlike the "×" of the dialogs above, the drawer's button of this name asks first.
  await answer('Close payment');
  await answer('Cancel');
  expect(onClose).not.toHaveBeenCalled();
});

it('keeps a form open while it is being saved, as it may be refused', async () => {
  const onClose = vi.fn();
  render(
    <FormDialog title="New invoice" busy onClose={onClose} onSave={vi.fn()}>
      Typed
    </FormDialog>,
  );
  await ESCAPE();
  expect(onClose).not.toHaveBeenCalled();
});

/**
 * Starts with unsaved work, and its Save button only clears that flag. Without `leave`, the
 * question decides whether the screen may go.
 */
function Screen({ leave }: { leave?: () => Promise<boolean> }) {
  const [isUnsaved, setIsUnsaved] = useState(true);
  useUnsaved(isUnsaved, leave);
  return (
    <>
      <SecondaryButton onClick={() => setIsUnsaved(false)}>Save</SecondaryButton>
      <ConfirmHost />
    </>
  );
}

it('asks before Back, a link or the browser leaves a screen with unsaved work, and no more once it is saved', async () => {
  render(<Screen />);
  expect(browserAsks()).toBe(true);
  await goBack();
  await answer('Cancel');
  await comesTo('/here');
  openInWorkspace('/link');
  await answer('Cancel');
  await comesTo('/here');
  await goBack();
  await answer('Leave');
  await comesTo('/before');
  // `Screen` stays mounted whatever the address says, so its work is still unsaved and the link
  // asks again.
  openInWorkspace('/link');
  await answer('Leave');
  await comesTo('/link');
  // Of the four attempts so far two were cancelled, and `onTurn` has heard two turns.
  expect(onTurn).toHaveBeenCalledTimes(2);

  await userEvent.click(screen.getByText('Save'));
  expect(browserAsks()).toBe(false);
  await goBack();
  await comesTo('/before');
});

it('lets a screen save by itself, and stays when that is refused', async () => {
  // The first attempt to leave is refused and the second allowed. `leave` takes the place of the
  // question, so none may appear.
  const leave = vi.fn<() => Promise<boolean>>().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  render(<Screen leave={leave} />);
  await goBack();
  await comesTo('/here');
  await goBack();
  await comesTo('/before');
  expect(asks()).toBe(false);
});

it('asks in the browser while a two-step check hides the page with the unsaved work', async () => {
  const page = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <Screen />
    </Activity>
  );
  const { rerender } = render(page('visible'));
  rerender(page('hidden'));
  expect(browserAsks()).toBe(true);
  // The `ConfirmHost` is hidden along with the page and can't show its question, so the browser's
  // own `confirm` has to ask. It refuses once, then agrees.
  const confirm = vi.fn().mockReturnValueOnce(false).mockReturnValueOnce(true);
  vi.stubGlobal('confirm', confirm);
  await goBack();
  await comesTo('/here');
  await goBack();
  await comesTo('/before');
  expect(confirm).toHaveBeenCalledTimes(2);
  vi.unstubAllGlobals();
});
