import { ApiError } from '../../lib/requests/api-error';
import type { OrganizationProfile } from '../../lib/requests/organization-api';
import type { Message } from './MessageModal';

const TYPED_FIELDS = [
  'name',
  'website',
  'industry',
  'timezone',
  'phone',
  'email',
  'addressLine1',
  'addressLine2',
  'city',
  'state',
  'postalCode',
  'country',
] as const;
export type TypedField = (typeof TYPED_FIELDS)[number];

/** The fields that a person types or chooses, with an absent value as an empty text. */
export const typedFieldsOf = (profile: OrganizationProfile) =>
  Object.fromEntries(TYPED_FIELDS.map((field) => [field, profile[field] ?? ''])) as Record<TypedField, string>;

/** Gives the `value` and `onChange` of the input for a field. */
export const inputsOf =
  (profile: OrganizationProfile, change: (changes: Partial<OrganizationProfile>) => void) => (field: TypedField) => ({
    value: profile[field] ?? '',
    onChange: ({ target }: { target: { value: string } }) => change({ [field]: target.value }),
  });

export const NOT_FETCHED: Message = {
  title: 'Company details',
  message: 'We could not fetch your company details. Please fill them in manually.',
};
export const ADDRESS_REFUSED: Message = { title: 'Website address', message: 'Enter a public https website address.' };

export const isAddressRefused = (failure: unknown) => failure instanceof ApiError && failure.status === 400;
