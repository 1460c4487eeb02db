/*
 * Shows which vendors reached the 1099-NEC threshold in a chosen year and downloads the worksheet
 * for that year. The year is the one shared input: changing it loads another summary, and both
 * download buttons use it. Viewing and downloading need different permissions, so a person may see
 * the table without getting the buttons. Loading and downloading keep separate errors, and only
 * the load offers a retry link.
 */
import { useState } from 'react';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { EmptyState, LoadingState } from '../../kit/states';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { type MemberPermissions, may } from '../../state/roles';
import { SettingsCard } from '../SettingsCard';
import {
  currentTaxYear,
  download1099Worksheet,
  get1099Summary,
  type Nec1099Summary,
  USUAL_THRESHOLD,
  type WorksheetFormat,
} from './tax-api';

/**
 * Uses the reader's locale, so 1234.5 becomes "1,234.50" in US English. The dollar sign is added
 * where the amount is shown.
 */
const twoDecimals = new Intl.NumberFormat(undefined, { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/**
 * Without `getToken` the card still appears, but no summary is requested and the downloads are
 * disabled.
 */
export function Nec1099Worksheets({ person, getToken }: { person: MemberPermissions; getToken?: TokenGetter }) {
  const [year, setYear] = useState(currentTaxYear);
  const mayView = may('view_bills', person);
  // A null loader means that there is nothing to request, which spares a person without the
  // permission a call. A new year or token starts another load.
  const summary = useLoad(getToken && mayView ? () => get1099Summary(year, getToken) : null, [year, getToken]);
  const downloading = useSaving<WorksheetFormat>();
  const buttons = useKeptFocus<HTMLDivElement>(downloading.busy);
  // Has to stay below the hooks, because React needs the same hooks in the same order on each
  // render, even if the permission changes.
  if (!mayView) return <EmptyState title="1099 worksheets need the “View bills” permission." />;

  // The current year and the two before it, as strings because the select field works with
  // strings. If the current year is 2025, they are "2025", "2024" and "2023". The year is taken in
  // UTC, so near New Year it can differ from the local one.
  const years = [0, 1, 2].map((back) => String(currentTaxYear() - back));
  // Builds the props of one download button. Either download disables both buttons, but only the
  // requested format shows progress: during a CSV download the other button is disabled and still
  // reads "Download PDF". Both also wait for the summary to load.
  const download = (format: WorksheetFormat) => ({
    disabled: !getToken || downloading.busy || summary.loading,
    busy: downloading.busyWith === format,
    // The format is passed a second time as the label of this save, and `busyWith` is compared
    // with it above.
    onClick: () => getToken && downloading.save(() => download1099Worksheet(year, format, getToken), format),
    children: downloading.busyWith === format ? 'Downloading…' : `Download ${format.toUpperCase()}`,
  });

  // Until a summary has arrived, the text names the usual threshold of 600; after that it uses the
  // server's figure.
  return (
    <SettingsCard
      title="1099-NEC worksheets"
      detail={`Vendors paid $${summary.value?.threshold ?? USUAL_THRESHOLD}+ USD in the calendar year are included automatically. Download a CSV or PDF worksheet, copy TINs from each vendor's W-9, add your payer TIN, and file with your tax software or the IRS. Plovrin does not e-file. A bill that was paid outside Plovrin counts on the day on which it was marked as paid.`}
      action={
        <div className="w-28">
          <SelectField
            label="Tax year"
            value={String(year)}
            options={years.map((value) => ({ value, label: value }))}
            onChange={(value) => {
              // Turns the option's string back into the number that the requests take.
              setYear(Number(value));
              // A failed download concerned the year chosen before, so its message must not remain
              // beside the new one.
              downloading.setError(null);
            }}
          />
        </div>
      }
    >
      {may('manage_bills', person) ? (
        <div ref={buttons} className="flex gap-2">
          <PrimaryButton {...download('csv')} />
          <SecondaryButton {...download('pdf')} />
        </div>
      ) : (
        <p className="text-ink-3">Downloading the worksheets needs the “Manage bills” permission.</p>
      )}
      <FormError>{downloading.error}</FormError>
      {summary.error && (
        <FormError>
          {summary.error} <LinkButton onClick={summary.reload}>Try again</LinkButton>
        </FormError>
      )}
      {summary.loading && <LoadingState label="Loading…" />}
      {summary.value && <Recipients {...summary.value} />}
    </SettingsCard>
  );
}

/**
 * Takes the year and threshold from the summary itself, so the sentence matches the rows below it
 * and not the select field. A missing or empty name or address is shown as a dash.
 */
function Recipients({ recipients, threshold, year, skipped_non_usd: skipped }: Nec1099Summary) {
  // Zero changes the sentence and leaves out the table. The note on other currencies is
  // independent of it, so with no recipients and two skipped entries both sentences appear.
  const count = recipients.length;
  return (
    <>
      <p className="text-ink-2">
        {count === 0
          ? `No vendors reached $${threshold} USD paid in ${year}.`
          : `${pluralize(count, 'vendor')} eligible for ${year}.`}
        {skipped.length > 0 && ` ${skipped.length} paid in another currency (not auto-included).`}
      </p>
      {count > 0 && (
        <div className="relative -mx-4 -mb-4 overflow-x-auto">
          <table className="w-full text-left text-ink-2 [&_:is(th,td)]:px-4 [&_:is(th,td)]:py-2.5">
            <thead>
              <tr>
                {['Vendor', 'Address', 'Box 1 (paid)'].map((name) => (
                  <th key={name} scope="col" className="caps whitespace-nowrap text-ink-3 last:text-right">
                    {name}
                  </th>
                ))}
              </tr>
            </thead>
            <tbody>
              {recipients.map(({ supplier_id, name, address, paid_total }) => (
                <tr key={supplier_id} className="border-line border-t">
                  <th scope="row" className="font-medium text-ink [overflow-wrap:anywhere]">
                    {name || '—'}
                  </th>
                  <td className="[overflow-wrap:anywhere]">{address || '—'}</td>
                  <td className="figures text-right font-medium text-ink">${twoDecimals.format(paid_total)}</td>
                </tr>
              ))}
            </tbody>
          </table>
        </div>
      )}
    </>
  );
}
