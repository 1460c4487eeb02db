/*
 * Drives the rendered list by keyboard alone, with a button after it to show where Tab goes next.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { toPlatformCompany } from '../../companies/company-list';
import { AlsoLink } from './AlsoLink';

it('is one stop of Tab, whose arrow keys reach every company', async () => {
  const companies = ['Arvik', 'Brenn', 'Corv'].map((name, id) => toPlatformCompany({ id, name, type: 'customer' }));
  const onChange = vi.fn();
  render(
    <>
      <AlsoLink companies={companies} linkedIds={[]} onChange={onChange} />
      <button type="button">Next</button>
    </>,
  );
  await userEvent.tab();
  // Focus starts on the first box, two arrows reach the third, and the blank ticks it.
  await userEvent.keyboard('{ArrowDown}{ArrowDown} ');
  expect(onChange).toHaveBeenCalledExactlyOnceWith([companies[2]?.id]);
  await userEvent.tab();
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Next' }));
  // Going back lands on Corv and not on Arvik, because the component remembers the box that had
  // focus last.
  await userEvent.tab({ shift: true });
  expect(document.activeElement).toBe(screen.getByLabelText(/Corv/));
});
