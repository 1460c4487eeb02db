/*
 * Saves the billing defaults of one customer in the ledger and records in the audit whether the
 * setup is complete.
 */
import type { PlatformData } from '../state/data';
import type { ArProfile } from '../state/ledger';
import type { ActionResult } from '../state/updates';
import { missingArSetup } from './checks';
import { findArProfile } from './ledger';
import { appendArAudit, changeLedger, okResult } from './operation';
import { hydrateReceivables } from './sample-workspace';

/** Saves a customer's defaults. Existing documents keep their terms, currency and PO. */
export function saveArProfile(given: PlatformData, profile: ArProfile): ActionResult {
  const data = hydrateReceivables(given);
  const old = findArProfile(data, profile.companyId);
  // Replacing in place keeps the order of the list. A customer without a profile gets a new one at
  // the end.
  const profiles = old
    ? data.ar.profiles.map((each) => (each === old ? profile : each))
    : [...data.ar.profiles, profile];
  // Gaps don't prevent saving. They are named in the audit entry and the message, and submitting a
  // draft is refused while they remain.
  const missing = missingArSetup(profile).join(', ');
  return okResult(
    appendArAudit(changeLedger(data, { profiles }), {
      action: 'Updated customer AR defaults',
      objectType: 'company',
      objectLabel: profile.companyId,
      after: missing ? `Incomplete: ${missing}` : 'Ready',
    }),
    missing
      ? `Saved. Still missing: ${missing}. Issued invoices keep their original terms.`
      : 'Billing defaults saved. Issued invoices are unchanged.',
  );
}
