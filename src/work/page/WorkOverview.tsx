/*
 * Renders the summary section of a work: a line of facts, three tiles for amount, start and end,
 * and the request's summary when there is one. Everything is worked out from the props on each
 * render, without state or callbacks.
 */
import { formatDate } from '../../lib/formats/dates';
import { DetailDashboardSection } from '../../records/page/DetailDashboardSection';
import { formatWholeInvoiceMoney } from '../../state/currencies';
import type { TeamMember } from '../../state/data';
import type { PlatformInvoice } from '../../state/invoice';
import { ownerDisplayNames } from '../../state/sharing';
import type { PlatformWork } from '../../state/work';
import { workPartyLabel } from '../../state/work-updates';
import { approverNameOf } from '../work-facts';
import { stageLabel } from '../work-labels';

type WorkOverviewProps = {
  work: PlatformWork;
  currency?: string;
  teamMembers: TeamMember[];
  invoices: PlatformInvoice[];
};

export function WorkOverview({ work, currency, teamMembers, invoices }: WorkOverviewProps) {
  const owners = ownerDisplayNames(work.owner, work.access);
  // Takes the first draft invoice that names an approver. Without one it is undefined, and
  // approverNameOf has only the work and the team to go by.
  const waiting = invoices.find(({ approverUserId, status }) => approverUserId && status === 'Draft');
  const approver = approverNameOf(work, teamMembers, waiting);
  // Entries that do not apply are false or empty and are filtered out before joining. Owners Ana
  // and Bo give "Owners Ana, Bo", and an approver who is already named as an owner is not
  // repeated.
  const facts = [
    workPartyLabel(work),
    stageLabel(work.stage),
    owners.length > 0 && `${owners.length > 1 ? 'Owners' : 'Owner'} ${owners.join(', ')}`,
    approver && !owners.includes(approver) && `Approver ${approver}`,
  ];
  // The keys serve as both the labels and the React keys, and their order here is the order on
  // screen.
  const tiles = {
    Amount: formatWholeInvoiceMoney(work.value, currency),
    Start: formatDate(work.startDate),
    End: formatDate(work.dueDate),
  };
  return (
    <DetailDashboardSection
      id="overview"
      title="Overview"
      compact
      bodyClassName="grid gap-3 p-4 [overflow-wrap:anywhere]"
    >
      <p className="text-ink-2">{facts.filter(Boolean).join(' · ')}</p>
      <dl className="grid grid-cols-3 divide-x divide-line">
        {Object.entries(tiles).map(([name, value]) => (
          <div key={name} className="px-3 first:pl-0 last:pr-0 sm:px-4">
            <dt className="text-ink-3 text-xs">{name}</dt>
            <dd className="figures font-semibold sm:text-lg">{value}</dd>
          </div>
        ))}
      </dl>
      {work.request.summary && <p className="line-clamp-2 whitespace-pre-line text-ink-2">{work.request.summary}</p>}
    </DetailDashboardSection>
  );
}
