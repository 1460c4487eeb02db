/*
 * Renders the recipient fields inside a small stateful wrapper and drives them the way a user
 * would. The first test types into the fields and reads the results back from the DOM. The others
 * pass different props and check which controls are disabled, shown or left out.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { type ComponentProps, useState } from 'react';
import { expect, test } from 'vitest';
import { MULTI_EMAIL_HINT } from '../../lib/formats/email-list';
import { EmailRecipientsFields } from './EmailRecipientsFields';

/**
 * Holds the state that the controlled fields need, since typed text would not stay without it. The
 * props are spread last so that a test can override even a handler, as `onTo: undefined` does
 * below.
 */
function Recipients(props: Partial<ComponentProps<typeof EmailRecipientsFields>>) {
  const [to, onTo] = useState('');
  const [cc, onCc] = useState('');
  const [copySelf, onCopySelf] = useState(false);
  return (
    <EmailRecipientsFields
      to={to}
      onTo={onTo}
      cc={cc}
      onCc={onCc}
      copySelf={copySelf}
      onCopySelf={onCopySelf}
      {...props}
    />
  );
}

test('takes addresses, suggests people and copies the writer', async () => {
  const user = userEvent.setup();
  const people = [{ email: 'ana@x.co', name: 'Ana' }];
  const { container } = render(<Recipients selfEmail="kim@x.co" toListId="people" toOptions={people} />);
  // An input with a `list` attribute has the role combobox, so To is a textbox only in the tests
  // that pass no suggestions.
  const to = screen.getByRole<HTMLInputElement>('combobox', { name: 'To' });
  await user.type(to, 'ana@x.co; ben@x.co');
  await user.type(screen.getByRole('textbox', { name: 'Cc' }), 'ira@x.co');
  await user.click(screen.getByRole('checkbox', { name: 'Copy myself (kim@x.co)' }));
  expect(to.value).toBe('ana@x.co; ben@x.co');
  expect(screen.getByRole<HTMLInputElement>('textbox', { name: 'Cc' }).value).toBe('ira@x.co');
  expect(screen.getByRole<HTMLInputElement>('checkbox').checked).toBe(true);
  const option = container.querySelector(`#${to.getAttribute('list')} option`);
  expect([option?.getAttribute('value'), option?.getAttribute('label')]).toEqual(['ana@x.co', 'Ana']);
});

test('without an own address there is nobody to copy', () => {
  render(<Recipients />);
  expect(screen.getByRole<HTMLInputElement>('checkbox', { name: 'Copy myself' }).disabled).toBe(true);
});

// Each row gives the props, the labels of the text fields expected, and whether the hint remains.
// With both fields hidden the component renders nothing, so the hint goes too.
test.each<[object, string[], boolean]>([
  [{ showCc: false }, ['To'], true],
  [{ showTo: false }, ['Cc'], true],
  [{ onTo: undefined }, ['Cc'], true],
  [{ showTo: false, showCc: false }, [], false],
])('with %j it asks only for %j', (props, names, hasHint) => {
  render(<Recipients {...props} />);
  expect(screen.queryAllByRole('textbox').map((field) => (field as HTMLInputElement).labels?.[0]?.textContent)).toEqual(
    names,
  );
  expect(screen.queryByText(MULTI_EMAIL_HINT) !== null).toBe(hasHint);
  expect(screen.queryByRole('checkbox') !== null).toBe(names.includes('Cc'));
});
