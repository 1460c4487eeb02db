import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { findBrokenFields } from '../../../tests/broken-fields';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { PLATFORM_SEED } from '../../state/sample/seed';
import { SmartCreateDialog } from './SmartCreateDialog';

it('a number that cannot be read stays in its field, and keeps the quote from being created', async () => {
  const onCreatedQuote = vi.fn();
  const others = {
    onLiveCreatedQuote: vi.fn(),
    onCreateInvoice: vi.fn(),
    onCreatePr: vi.fn(),
    onLiveCreatedPr: vi.fn(),
  };
  const onCompany = {
    onCompanyAdded: vi.fn(),
    onLiveCompanyAdded: vi.fn(),
    onCreatedCompany: vi.fn(),
    onClose: vi.fn(),
  };
  render(
    <AuthContext value={{} as AuthContextValue}>
      <SmartCreateDialog
        kind="quote"
        preferManual
        data={PLATFORM_SEED}
        onCreatedQuote={onCreatedQuote}
        {...others}
        {...onCompany}
      />
    </AuthContext>,
  );
  const field = (name: string) => screen.getByLabelText<HTMLInputElement>(name);
  const create = () => userEvent.click(screen.getByRole('button', { name: 'Create quote' }));
  await userEvent.type(field('Quote title'), 'Bags');
  await userEvent.type(field('Qty, line 1'), '00');
  await userEvent.type(field('Price, line 1'), '1.200,00');
  await create();
  expect(screen.getByRole('alert').textContent).toMatch("Price in line 1 can't be read.");
  expect(field('Price, line 1').value).toBe('1.200,00');

  await userEvent.clear(field('Price, line 1'));
  await userEvent.type(field('Price, line 1'), '12,50');
  expect(field('Amount').value).toBe('1250');
  await create();
  expect(onCreatedQuote.mock.lastCall?.[0].works[0]).toMatchObject({ name: 'Bags', value: 1250 });
  expect(await findBrokenFields()).toEqual([]);
});
