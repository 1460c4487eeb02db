import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Activity, StrictMode, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { SecondaryButton } from '../Button';
import { AppSelect } from '../fields/AppSelect';
import { Captioned, TextField } from '../fields/Field';
import { focusPressedButtons } from '../focus';
import { Dialog } from './Dialog';
import { Drawer } from './Drawer';
import { RowActions } from './RowActions';

const options = (count: number) =>
  Array.from({ length: count }, (_, at) => ({ value: `v${at}`, label: `Net ${at}`, disabled: at === 2 }));

function Terms({ count = 5, onChange }: { count?: number; onChange?: (value: string) => void }) {
  const [value, setValue] = useState('');
  const change = (next: string) => {
    onChange?.(next);
    setValue(next);
  };
  return <AppSelect aria-label="Terms" value={value} onChange={change} options={options(count)} />;
}

const terms = () => screen.getByRole('button', { name: 'Terms' });
const focusedText = () => document.activeElement?.textContent;

test('a select by keyboard: open, move past what is disabled, find by name, choose, leave', async () => {
  const user = userEvent.setup();
  const onChange = vi.fn();
  render(<Terms onChange={onChange} />, { wrapper: StrictMode });
  await user.tab();
  await user.keyboard('{Enter}');
  expect(screen.getByRole('listbox', { name: 'Terms' }).id).toBe(terms().getAttribute('aria-controls'));
  await user.keyboard('{Home}{ArrowDown}{ArrowDown}');
  expect(focusedText()).toBe('Net 3');
  await user.keyboard('{End}{ArrowDown}');
  expect(focusedText()).toBe('Net 0');
  await user.keyboard('net 4');
  await user.keyboard('{Enter}');
  expect(onChange).toHaveBeenCalledExactlyOnceWith('v4');
  expect(screen.getByRole('button', { name: 'Terms', description: 'Net 4' })).toBe(terms());
  expect(document.activeElement).toBe(terms());

  await user.keyboard('{ArrowDown}');
  expect(screen.getByRole('option', { selected: true }).textContent).toBe('Net 4');
  await user.keyboard('{Escape}');
  expect(screen.queryByRole('listbox')).toBeNull();
  expect(document.activeElement).toBe(terms());
});

test('a select under a visible label has its name and still tells what is chosen', async () => {
  render(
    <Captioned id="terms" label="Terms">
      <AppSelect id="terms" value="v1" onChange={vi.fn()} options={options(3)} />
    </Captioned>,
  );
  await userEvent.click(screen.getByRole('button', { name: 'Terms', description: 'Net 1' }));
  expect(screen.getByRole('listbox', { name: 'Terms' })).toBeTruthy();
});

test('only a long select can be searched, and it forgets the search', async () => {
  const user = userEvent.setup();
  const { rerender } = render(<Terms count={10} />);
  await user.click(terms());
  expect(screen.queryByRole('textbox')).toBeNull();
  await user.keyboard('{Escape}');

  rerender(<Terms count={11} />);
  await user.click(terms());
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Search options' }));
  await user.keyboard(' NET 1');
  expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual(['Net 1', 'Net 10']);
  await user.keyboard('x');
  expect(screen.getByText('No matches')).toBeTruthy();
  await user.click(document.body);
  expect(screen.queryByRole('listbox')).toBeNull();
  await user.click(terms());
  expect(screen.getAllByRole('option')).toHaveLength(11);
  await user.keyboard('10{Enter}');
  expect(terms().textContent).toBe('Net 10');
});

test('a search finds options by their label and by a short code, but never by a hidden id', async () => {
  const vendors = Array.from({ length: 11 }, (_, at) => ({
    value: `live-2${at}`,
    label: `Studio ${'ABCDEFGHIJK'[at]}`,
  }));
  const options = [...vendors, { value: 'live-7', label: 'Liv Interiors' }, { value: 'OR', label: 'Oregon' }];
  render(<AppSelect aria-label="Vendor" value="" onChange={vi.fn()} options={options} />);
  await userEvent.click(screen.getByRole('button', { name: 'Vendor' }));
  const search = screen.getByRole('textbox');
  for (const [typed, found] of Object.entries({ liv: ['Liv Interiors'], 24: [], OR: ['Liv Interiors', 'Oregon'] })) {
    await userEvent.clear(search);
    await userEvent.type(search, typed);
    expect(screen.queryAllByRole('option').map(({ textContent }) => textContent)).toEqual(found);
  }
});

test('a select of thousands draws only the options in view, and the keys reach all of them', async () => {
  const user = userEvent.setup();
  render(<Terms count={5000} />);
  const drawn = () => screen.getAllByRole('option').length;
  await user.click(terms());
  expect(drawn()).toBeLessThan(100);
  await user.keyboard('{ArrowUp}');
  expect(focusedText()).toBe('Net 4999');
  await user.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}');
  expect(focusedText()).toBe('Net 3');
  await user.keyboard('{End}{ArrowUp}{Enter}');
  expect(terms().textContent).toBe('Net 4998');

  await user.click(terms());
  expect(screen.getByRole('option', { selected: true }).textContent).toBe('Net 4998');
  expect(drawn()).toBeLessThan(100);
  await user.keyboard('net 49');
  expect(screen.getAllByRole('option')[0]?.textContent).toBe('Net 49');
  await user.keyboard('{Enter}');
  expect(terms().textContent).toBe('Net 49');
});

test('a select can be emptied again', async () => {
  const onChange = vi.fn();
  const choices = [{ value: '', label: 'None' }, ...options(2)];
  render(<AppSelect aria-label="Terms" value="v1" onChange={onChange} options={choices} />);
  await userEvent.click(terms());
  await userEvent.click(screen.getByRole('option', { name: 'None' }));
  expect(onChange).toHaveBeenCalledExactlyOnceWith('');
});

test('a select that is switched off while open stays closed afterwards', async () => {
  const select = (disabled: boolean) => (
    <AppSelect aria-label="Terms" value="" onChange={vi.fn()} options={options(3)} disabled={disabled} />
  );
  const { rerender } = render(select(false));
  await userEvent.click(terms());
  rerender(select(true));
  expect(screen.queryByRole('listbox')).toBeNull();
  rerender(select(false));
  expect(screen.queryByRole('listbox')).toBeNull();
});

test('a row menu by keyboard closes, then acts, and its row takes no notice', async () => {
  const user = userEvent.setup();
  const row = vi.fn();
  const remove = vi.fn(() => expect(screen.queryByRole('menu')).toBeNull());
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions: the div stands in for a clickable row.
    <div onClick={row} onKeyDown={row}>
      <RowActions
        name="Osterby"
        onOpen={vi.fn()}
        openDisabled
        actions={[false, { label: 'Copy', onClick: vi.fn() }, { label: 'Delete', danger: true, onClick: remove }]}
      />
    </div>,
  );
  const dots = screen.getByRole('button', { name: 'More actions for Osterby' });
  dots.focus();
  await user.keyboard('{Enter}');
  expect(focusedText()).toBe('Copy');
  await user.keyboard('{Escape}');
  expect(document.activeElement).toBe(dots);
  await user.keyboard('{Enter}{End}{Enter}');
  expect(remove).toHaveBeenCalledOnce();
  expect(document.activeElement).toBe(dots);
  expect(row).not.toHaveBeenCalled();
});

test('a row without anything to do shows nothing', () => {
  const { container, rerender } = render(<RowActions name="Osterby" actions={[false, null]} />);
  expect(container.innerHTML).toBe('');
  rerender(<RowActions name="Osterby" openInMenu={false} onOpen={vi.fn()} />);
  expect(screen.getAllByRole('button').map(({ textContent }) => textContent)).toEqual(['Open']);
});

function Page() {
  const [open, setOpen] = useState<'drawer' | 'dialog' | null>(null);
  return (
    <>
      <SecondaryButton onClick={() => setOpen('drawer')}>Inbox</SecondaryButton>
      <Drawer open={open !== null} title="Inbox" onClose={() => setOpen(null)}>
        <SecondaryButton onClick={() => setOpen('dialog')}>Rename</SecondaryButton>
      </Drawer>
      {open === 'dialog' && (
        <Dialog title="Rename" onClose={() => setOpen('drawer')}>
          <TextField label="Name" />
          <Terms />
        </Dialog>
      )}
    </>
  );
}

test('Escape, a press outside and the Tab key stay with the innermost pop-up', async () => {
  const user = userEvent.setup();
  render(<Page />, { wrapper: StrictMode });
  await user.tab();
  await user.keyboard('{Enter}');
  const drawer = screen.getByRole('dialog', { name: 'Inbox' });
  expect(document.activeElement).toBe(drawer);
  await user.tab({ shift: true });
  expect(focusedText()).toBe('Rename');
  await user.keyboard('{Enter}');
  const dialog = screen.getByRole('dialog', { name: 'Rename' });
  await user.tab({ shift: true });
  expect(document.activeElement).toBe(terms());
  await user.tab();
  expect(document.activeElement).toBe(screen.getAllByRole('button', { name: 'Close' }).at(-1));

  await user.click(terms());
  await user.click(dialog.parentElement as HTMLElement);
  expect(screen.queryByRole('listbox')).toBeNull();
  expect(dialog.isConnected).toBe(true);
  await user.click(terms());
  await user.keyboard('{Escape}');
  expect(dialog.isConnected).toBe(true);
  // A drag that begins in the dialog and ends outside it is a text selection and must not close the dialog.
  await user.pointer([
    { keys: '[MouseLeft>]', target: dialog },
    { keys: '[/MouseLeft]', target: dialog.parentElement as HTMLElement },
  ]);
  expect(dialog.isConnected).toBe(true);
  await user.click(dialog.parentElement as HTMLElement);
  expect(dialog.isConnected).toBe(false);
  expect(focusedText()).toBe('Rename');
  await user.keyboard('{Escape}');
  expect(drawer.isConnected).toBe(false);
  expect(focusedText()).toBe('Inbox');
});

test('what is open on a hidden page is out of the way and there again afterwards', async () => {
  const user = userEvent.setup();
  const onKey = vi.fn();
  const page = (mode: 'visible' | 'hidden') => (
    <>
      <input aria-label="Code" onKeyDown={onKey} />
      <Activity mode={mode}>
        <Page />
      </Activity>
    </>
  );
  const { rerender } = render(page('visible'));
  await user.click(screen.getByText('Inbox'));
  await user.click(screen.getByText('Rename'));
  await user.type(screen.getByLabelText('Name'), 'half a na');
  rerender(page('hidden'));
  expect(screen.queryByRole('dialog')).toBeNull();
  await user.type(screen.getByLabelText('Code'), '{Escape}');
  expect(onKey).toHaveBeenCalledOnce();
  rerender(page('visible'));
  expect(screen.getByLabelText<HTMLInputElement>('Name').value).toBe('half a na');
  await user.keyboard('{Escape}');
  expect(screen.getByRole('dialog', { name: 'Inbox' })).toBeTruthy();
});

function Opener() {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <SecondaryButton onClick={() => setIsOpen(true)}>Open</SecondaryButton>
      {isOpen && (
        <Dialog title="Edit" onClose={() => setIsOpen(false)}>
          <TextField label="Name" />
        </Dialog>
      )}
    </>
  );
}

test('a dialog opened by a press gives the focus back, also where a press does not focus a button', () => {
  const stop = focusPressedButtons();
  render(<Opener />);
  const opener = screen.getByRole('button', { name: 'Open' });
  fireEvent.click(opener);
  fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Escape' });
  return vi.waitFor(() => expect(document.activeElement).toBe(opener)).finally(stop);
});
