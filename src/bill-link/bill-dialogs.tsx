/*
 * Holds the two dialogs that the bill's form opens when an address or a bank is wanted. Neither
 * one saves or connects by itself: they report the user's choice through callbacks, and the form
 * that opened them changes its state and closes them.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../kit/Button';
import { Dialog } from '../kit/pop-ups/Dialog';
import { FormDialog } from '../kit/pop-ups/FormDialog';
import type { AddressKind } from '../records/address/address-fields';
import { CompanyAddressFields } from '../records/address/CompanyAddressFields';
import type { Address } from '../state/company';

type AddressDialogProps = {
  kind: AddressKind;
  isLogging: boolean;
  value: Address;
  onClose: () => void;
  onSave: (address: Address) => void;
};

export function AddressDialog({ kind, isLogging, value, onClose, onSave }: AddressDialogProps) {
  // A working copy, taken from `value` when the dialog mounts. Edits reach the form only through
  // `onSave`, so closing the dialog drops them. A new `value` or `kind` on a mounted dialog would
  // not refill the fields.
  const [address, setAddress] = useState(value);
  // Used for the billing address only; the shipping address has one hint for both modes.
  const billingHint = isLogging
    ? 'Optional for logging. Saved on the vendor if you add one.'
    : 'Updates your vendor profile when you send this bill.';
  return (
    <FormDialog
      title={kind === 'billing' ? 'Billing address' : 'Shipping address'}
      detail={kind === 'billing' ? billingHint : 'Optional. Updates your vendor profile when you send this bill.'}
      onClose={onClose}
      onSave={() => onSave(address)}
    >
      <CompanyAddressFields value={address} onChange={setAddress} />
    </FormDialog>
  );
}

type ConnectStripePromptProps = {
  organizationName: string;
  started: boolean;
  onAddBank: () => void;
  onUseDirectAch: () => void;
  onClose: () => void;
};

/**
 * `started` changes only the wording, not what the buttons do. Cancel and the dialog's own closing
 * share `onClose`, which leaves the chosen way of payment as it was, while `onUseDirectAch` is
 * there to switch it.
 */
export const ConnectStripePrompt = ({ organizationName, started, ...actions }: ConnectStripePromptProps) => (
  <Dialog
    role="alertdialog"
    risesOnPhones
    title="Connect Stripe to get paid?"
    detail={`${started ? 'You started connecting Stripe but did not finish.' : 'You chose Stripe, but no bank is connected yet.'} ${organizationName.trim() || 'They'} can pay through Plovrin once your bank is ready.`}
    onClose={actions.onClose}
    footer={
      <div className="flex gap-2 max-sm:w-full max-sm:flex-col max-sm:*:h-11">
        <SecondaryButton onClick={actions.onClose}>Cancel</SecondaryButton>
        <SecondaryButton onClick={actions.onUseDirectAch}>Use Direct ACH</SecondaryButton>
        <PrimaryButton onClick={actions.onAddBank}>
          {started ? 'Finish connecting Stripe' : 'Connect Stripe'}
        </PrimaryButton>
      </div>
    }
  >
    <p className="text-ink-2">Or switch to Direct ACH and leave your bank details as a note instead.</p>
  </Dialog>
);
