import { useState } from 'react';
import { GhostButton, LinkButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { IconTile } from '../../kit/IconTile';
import {
  AlertTriangleIcon,
  CreditCardIcon,
  DollarSignIcon,
  FileTextIcon,
  InboxIcon,
  MessageSquareIcon,
  ShoppingBagIcon,
  UserIcon,
  UserPlusIcon,
} from '../../kit/icons';
import { StatusPill } from '../../kit/StatusPill';
import { useSaving } from '../../kit/use-saving';
import { isolate } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import { type ApproveResult, dismissSuggestion, type InboxSuggestion, type Mute } from './inbox-api';
import {
  addedText,
  amountText,
  BANK_DETAILS_WARNING,
  bankDetailsChanged,
  isUnmatchedBankNotice,
  NEEDS_ACCESS,
  needsAccess,
  otherSummaries,
  parseSender,
  positiveNumberAt,
  type SuggestionGroup,
  UNCONFIRMED_PAYMENT,
} from './suggestions';

type SuggestionRowProps = {
  group: SuggestionGroup;
  getToken: TokenGetter;
  added: ApproveResult | undefined;
  onGone: () => void;
  onReview: () => void;
  onOpenRecord: (type: string, id: number) => void;
};

async function dismissGroup(group: SuggestionGroup, mute: Mute, getToken: TokenGetter) {
  for (const one of group) await dismissSuggestion(one.id, one === group[0] ? mute : null, getToken);
}

export function SuggestionRow({ group, getToken, added, onGone, onReview, onOpenRecord }: SuggestionRowProps) {
  const [primary] = group;
  const [isDismissing, setIsDismissing] = useState(false);
  const { busy, error, save } = useSaving({ onDone: onGone });
  const sender = parseSender(primary.sender_display);
  const amount = amountText(primary);
  const isLocked = needsAccess(group);
  const isSuspect = bankDetailsChanged(primary);
  const companyId = isSuspect ? positiveNumberAt(primary.proposed, 'company_id') : undefined;
  const opens = !added && !isDismissing && !isLocked;
  const hasPill = !added && !isLocked && !isSuspect && !isUnmatchedBankNotice(primary);
  const isReady = group.every((one) => one.one_click);

  const dismissButton = (mute: Mute, label: string) => (
    <SecondaryButton
      size="sm"
      className="max-w-full"
      disabled={busy}
      onClick={async () => {
        await save(() => dismissGroup(group, mute, getToken));
        setIsDismissing(false);
      }}
    >
      <span className="truncate">{label}</span>
    </SecondaryButton>
  );

  return (
    <li className={`relative flex gap-3 px-4 py-3 text-xs transition-colors ${opens ? 'hover:bg-hover' : ''}`}>
      {opens && (
        <button
          type="button"
          aria-label={`Review ${primary.summary}`}
          title={primary.summary}
          onClick={onReview}
          className="-outline-offset-2 absolute inset-0"
        />
      )}
      <span className="max-sm:hidden">
        <SuggestionKindIcon primary={primary} />
      </span>
      <div className="min-w-0 flex-1">
        <div className="flex items-center justify-between gap-3">
          <p className="truncate font-medium text-ink text-sm">{primary.summary}</p>
          {hasPill && (
            <span className="flex max-sm:hidden">
              <StatusPill tone={isReady ? 'accent' : 'neutral'}>{isReady ? 'Ready to add' : 'Needs a look'}</StatusPill>
            </span>
          )}
        </div>
        <p className="mt-0.5 truncate text-ink-3">
          From {isolate(sender.name)}
          <span className="figures max-sm:hidden">
            {amount && ` · ${amount}`}
            {primary.has_attachment && ' · document attached'}
          </span>
        </p>
        <div className="mt-0.5 space-y-1 text-ink-2 [overflow-wrap:anywhere] max-sm:hidden">
          <Findings group={group} />
          <FormError>{error}</FormError>
          <div className="flex flex-wrap items-center gap-1.5 pt-1 [&>button]:relative">
            {added ? (
              <>
                <span className="font-medium text-success">{addedText(primary, added)}</span>
                <LinkButton className="h-6 px-1" onClick={() => onOpenRecord(added.result_type, added.result_id)}>
                  Open
                </LinkButton>
              </>
            ) : (
              <>
                {isDismissing && dismissButton(null, 'Just this one')}
                {isDismissing && dismissButton('address', `Mute ${sender.address}`)}
                {isDismissing && sender.domain && dismissButton('domain', `Mute everyone at ${sender.domain}`)}
                {!isDismissing && companyId && (
                  <SecondaryButton size="sm" onClick={() => onOpenRecord('company', companyId)}>
                    Open company
                  </SecondaryButton>
                )}
                {!isDismissing && isLocked && <span>{NEEDS_ACCESS}</span>}
                {!isDismissing && (
                  <SecondaryButton size="sm" onClick={onReview}>
                    Review
                  </SecondaryButton>
                )}
                {/* One button is both "Dismiss" and "Cancel", so that it keeps the focus when the row changes. */}
                <GhostButton size="sm" disabled={busy && !isDismissing} onClick={() => setIsDismissing(!isDismissing)}>
                  {isDismissing ? 'Cancel' : 'Dismiss'}
                </GhostButton>
              </>
            )}
          </div>
        </div>
      </div>
    </li>
  );
}

/** What else was found in the mail, and what to know before adding it. */
function Findings({ group }: { group: SuggestionGroup }) {
  const [primary] = group;
  return (
    <>
      {group.length > 1 && <p>{otherSummaries(group)}</p>}
      {primary.changes.map(({ field, before, after }) => (
        <p key={field}>
          {field}: <del className="text-ink-3">{before}</del> → {after}
        </p>
      ))}
      {primary.kind === 'payment' && <p>{UNCONFIRMED_PAYMENT}</p>}
      {isUnmatchedBankNotice(primary) && <p>No matching open invoice or bill yet — open Review to check the email.</p>}
      {bankDetailsChanged(primary) && <p className="text-danger">{BANK_DETAILS_WARNING}</p>}
    </>
  );
}

const KIND_ICONS = new Map([
  ['bill', FileTextIcon],
  ['payment', DollarSignIcon],
  ['bank_transaction', CreditCardIcon],
  ['new_contact', UserPlusIcon],
  ['contact_update', UserIcon],
  ['purchase_order', ShoppingBagIcon],
  ['status_reply', MessageSquareIcon],
]);

function SuggestionKindIcon({ primary }: { primary: InboxSuggestion }) {
  const isSuspect = bankDetailsChanged(primary);
  const Icon = isSuspect ? AlertTriangleIcon : (KIND_ICONS.get(primary.kind) ?? InboxIcon);
  return (
    <IconTile size="sm" tone={isSuspect ? 'red' : 'slate'}>
      <Icon size={16} />
    </IconTile>
  );
}
