/*
 * Shows who a company is: a summary line, its addresses, its description and its contacts, with
 * edit buttons where the parent passes a callback. It changes no data itself; a press is reported
 * through `onEditAddress` or `onEditContact`, and `isSaving` disables those buttons meanwhile. The
 * one piece of state is whether the details are unfolded, which matters on narrow screens alone,
 * because wider ones show them regardless.
 */
import { type ReactNode, useState } from 'react';
import { known } from '../../companies/company-rules';
import { LinkButton, SecondaryButton } from '../../kit/Button';
import { joinParts } from '../../lib/formats/names';
import { DetailDashboardSection } from '../../records/page/DetailDashboardSection';
import type { Address, PlatformCompany, PlatformContact } from '../../state/company';
import { isLiveContactId } from '../../state/ids';
import { ownerDisplayNames } from '../../state/sharing';

type CompanyOverviewProps = {
  company: PlatformCompany;
  contacts: PlatformContact[];
  /** A vendor's login status, shown above the addresses. */
  login?: ReactNode;
  /** A save is under way. Nothing else can be edited until it has ended. */
  isSaving?: boolean;
  /** Absent if the person may not edit the addresses. */
  onEditAddress?: () => void;
  /** Called without a contact to add a new one. */
  onEditContact?: (contact?: PlatformContact) => void;
};

/** A company's description, addresses and contacts. */
export function CompanyOverview(props: CompanyOverviewProps) {
  // Both callbacks double as permissions: without one, its buttons aren't drawn. Even with
  // `onEditContact`, a contact whose id isn't live gets no "Edit" button.
  const { company, contacts, login, isSaving, onEditAddress, onEditContact } = props;
  // Starts folded. The class `max-md:hidden` hides the details just below the `md` width, where
  // the "Show" button is visible, and the summary line stays in view either way.
  const [isExpanded, setExpanded] = useState(false);
  const { billingAddress, shippingAddress, description } = company;
  return (
    <DetailDashboardSection
      id="overview"
      title="Overview"
      compact
      actions={
        <SecondaryButton
          size="sm"
          className="tap md:hidden"
          aria-expanded={isExpanded}
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? 'Hide' : 'Show'}
        </SecondaryButton>
      }
    >
      <p className="text-ink-2 [overflow-wrap:anywhere]">{summaryOf(company)}</p>
      <div className={`mt-4 grid gap-5 ${isExpanded ? '' : 'max-md:hidden'}`}>
        {login}
        <div className="grid gap-5 sm:grid-cols-2">
          <Block
            title="Billing"
            action={
              onEditAddress && (
                <Change
                  name={`${billingAddress ? 'Edit' : 'Add'} the billing address`}
                  disabled={isSaving}
                  onClick={onEditAddress}
                >
                  {billingAddress ? 'Edit' : 'Add'}
                </Change>
              )
            }
          >
            <AddressLine address={billingAddress} />
          </Block>
          <Block title="Shipping">
            <AddressLine address={shippingAddress} />
          </Block>
        </div>
        {description && <p className="text-ink-2 [overflow-wrap:anywhere]">{description}</p>}
        <Block
          title="Contacts"
          action={
            onEditContact && (
              <Change name="Add a contact" disabled={isSaving} onClick={() => onEditContact()}>
                Add
              </Change>
            )
          }
        >
          {contacts.length === 0 ? (
            <p className="text-ink-3">No contacts yet.</p>
          ) : (
            <ul aria-label="Contacts" className="divide-y divide-line">
              {contacts.map((contact) => (
                <li key={contact.id} className="flex min-h-11 items-center gap-3 py-2">
                  <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">
                    <span className="font-medium">{contact.name}</span>
                    <span className="figures block text-ink-2 text-xs">
                      {joinParts([contact.email, contact.phone])}
                    </span>
                  </span>
                  {onEditContact && isLiveContactId(contact.id) && (
                    <Change name={`Edit ${contact.name}`} disabled={isSaving} onClick={() => onEditContact(contact)}>
                      Edit
                    </Change>
                  )}
                </li>
              ))}
            </ul>
          )}
        </Block>
      </div>
    </DetailDashboardSection>
  );
}

/**
 * Builds the line that stays visible when the section is folded: industry, owners and website.
 */
function summaryOf({ industry, owner, access, website }: PlatformCompany) {
  const names = ownerDisplayNames(owner, access);
  // With no owners this is false rather than a text, so that the filter below drops it. One name
  // gives 'Owner Ann', and two give 'Owners Ann, Bob'.
  const owners = names.length > 0 && `${names.length === 1 ? 'Owner' : 'Owners'} ${joinParts(names, ', ')}`;
  // The dash stands in for industry and owners together, so it appears if both are absent, even
  // when there is a website. With an owner but no industry there is no dash.
  const who = [known(industry), owners].filter(Boolean);
  return joinParts([...(who.length > 0 ? who : ['—']), website]);
}

/**
 * The first line decides whether there is an address at all: a city without a street shows 'No
 * address'. Empty parts are dropped before joining, so '1 Main St' and 'Austin' without a state or
 * postal code give '1 Main St, Austin', with no stray commas.
 */
const AddressLine = ({ address }: { address?: Address }) =>
  address?.line1 ? (
    <p className="[overflow-wrap:anywhere]">
      {[address.line1, address.city, address.state, address.postalCode].filter(Boolean).join(', ')}
    </p>
  ) : (
    <p className="text-ink-3">No address</p>
  );

/**
 * A titled part of the section with an optional button beside its heading. The heading row has a
 * minimum height, so that "Billing" with a button and "Shipping" without one start their text at
 * the same level.
 */
const Block = ({ title, action, children }: { title: string; action?: ReactNode; children: ReactNode }) => (
  <div>
    <div className="mb-1 flex min-h-6 items-center gap-2">
      <h3 className="font-medium text-ink-2 text-xs">{title}</h3>
      {action}
    </div>
    {children}
  </div>
);

/**
 * `children` is the short visible text, and `name` is the full one for screen readers.
 */
type ChangeProps = { name: string; disabled?: boolean; onClick: () => void; children: string };

/**
 * The page can hold several buttons that read just "Edit" or "Add". The label tells them apart by
 * what they change, such as 'Edit the billing address' or 'Edit' with the contact's name. The
 * remaining props, the visible text included, pass straight to the button.
 */
const Change = ({ name, ...button }: ChangeProps) => (
  <LinkButton className="tap text-xs" aria-label={name} {...button} />
);
