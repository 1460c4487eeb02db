import { CURRENCY_SELECT_OPTIONS } from '../state/currencies';
import { PAYMENT_TERMS_OPTIONS } from '../state/terms-options';
import { isVendorRole, type TeamRole } from '../team/role-api';

const asOption = (text: string) => ({ value: text, label: text });

const PAYMENT_TERM_LABELS = PAYMENT_TERMS_OPTIONS.filter(({ id }) => id !== 'custom').map(({ label }) => label);

/** The usual payment terms, after the company's own if these are others. */
export const termOptions = (own: string) =>
  (!own || PAYMENT_TERM_LABELS.some((label) => label === own)
    ? PAYMENT_TERM_LABELS
    : [own, ...PAYMENT_TERM_LABELS]
  ).map(asOption);

/** The usual currencies, followed by the company's own if it is another. */
export const currencyOptions = (own: string) =>
  !own || CURRENCY_SELECT_OPTIONS.some(({ value }) => value === own)
    ? CURRENCY_SELECT_OPTIONS
    : [...CURRENCY_SELECT_OPTIONS, asOption(own)];

/** The days that every month has. */
export const DAY_OPTIONS = Array.from({ length: 28 }, (_, index) => asOption(`${index + 1}`));

export const loginRoleOptions = (roles: TeamRole[]) =>
  roles.map((role) => ({ value: `${role.id}`, label: isVendorRole(role) ? 'Vendor portal' : role.name }));
