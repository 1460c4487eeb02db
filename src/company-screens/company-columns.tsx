import {
  type Audience,
  companyOwners,
  companyStatus,
  companyTypeLabel,
  isActive,
  known,
} from '../companies/company-rules';
import type { VendorComplianceSummaryRow } from '../companies/vendor-api';
import { LinkButton } from '../kit/Button';
import { Checkbox } from '../kit/fields/Field';
import type { Column } from '../kit/list/columns';
import type { ListCardProps } from '../kit/list/ListCard';
import { StatusPill } from '../kit/StatusPill';
import { useKeptFocus } from '../kit/use-kept-focus';
import { useSaving } from '../kit/use-saving';
import { formatMoney } from '../lib/formats/money';
import type { PlatformCompany } from '../state/company';
import { isLiveId } from '../state/ids';
import { ownerDisplayLabel } from '../state/sharing';

/** Data about vendors that is not part of the company record. */
export type VendorFacts = {
  /** Contractors' checklists, by company id. */
  checklists: ReadonlyMap<string, VendorComplianceSummaryRow>;
  /** False until the bills have loaded, and for a person who may not see bills. */
  isOwedKnown: boolean;
};

type CompanyColumns = VendorFacts & {
  audience: Audience;
  /** Absent if the person may not change the contractor flag. */
  onContractor?: (company: PlatformCompany, isContractor: boolean) => Promise<unknown>;
  onOpenChecklist: (id: string) => void;
};

const ActivePill = ({ company }: { company: PlatformCompany }) =>
  isActive(company) ? <StatusPill tone="success">Active</StatusPill> : <StatusPill>Inactive</StatusPill>;

const ownersText = ({ owner, access }: PlatformCompany) => ownerDisplayLabel(owner, access);

export function companyColumns({ audience, checklists, isOwedKnown, onContractor, onOpenChecklist }: CompanyColumns) {
  const name: Column<PlatformCompany> = { key: 'name', label: 'Company', value: ({ name }) => name };
  const type: Column<PlatformCompany> = {
    key: 'type',
    label: 'Type',
    value: ({ type }) => type,
    cell: (company) => <StatusPill>{companyTypeLabel(company.type)}</StatusPill>,
    width: 128,
  };
  const status: Column<PlatformCompany> = {
    key: 'status',
    label: 'Status',
    value: companyStatus,
    cell: (company) => <ActivePill company={company} />,
    width: audience === 'vendors' ? 68 : 104,
  };
  const owner: Column<PlatformCompany> = {
    key: 'owner',
    label: 'Owner',
    value: companyOwners,
    cell: (company) => (
      <span title={ownersText(company)} className="line-clamp-2">
        {ownersText(company)}
      </span>
    ),
    width: audience === 'vendors' ? 76 : 160,
  };
  const vendors: Column<PlatformCompany>[] = [
    {
      key: 'contractor',
      label: 'Contractor',
      cell: (company) => <ContractorBox company={company} onChange={isLiveId(company.id) ? onContractor : undefined} />,
      width: 92,
    },
    {
      key: 'checklist',
      label: 'Checklist',
      cell: (company) => (
        <Checklist
          checklist={company.isContractor ? checklists.get(company.id) : undefined}
          onOpen={() => onOpenChecklist(company.id)}
        />
      ),
      width: 80,
    },
    {
      key: '1099',
      label: '1099',
      cell: (company) => (company.isContractor && checklists.get(company.id)?.nec_status) || '—',
      width: 84,
    },
    {
      key: 'payables',
      label: 'Payables',
      value: ({ outstandingAp }) => outstandingAp,
      cell: ({ outstandingAp }) => (isOwedKnown ? formatMoney(outstandingAp) : '—'),
      align: 'right',
      width: 88,
    },
  ];
  return [name, ...(audience === 'all' ? [type] : []), status, owner, ...(audience === 'vendors' ? vendors : [])];
}

/** The card that replaces a company's table row on a narrow screen. */
export const companyCard =
  ({ audience, checklists, isOwedKnown }: CompanyColumns) =>
  (company: PlatformCompany): Omit<ListCardProps, 'select' | 'onClick'> => {
    const isContractor = audience === 'vendors' && company.isContractor;
    const checklist = isContractor ? checklists.get(company.id) : undefined;
    return {
      title: company.name,
      amount: audience === 'vendors' && isOwedKnown && formatMoney(company.outstandingAp),
      status: <ActivePill company={company} />,
      meta: [
        audience === 'all' && companyTypeLabel(company.type),
        isContractor && 'Contractor',
        ownersText(company),
        checklist?.checklist_status,
        checklist?.nec_status && `1099 ${checklist.nec_status}`,
        known(company.lastActivity),
      ],
    };
  };

type ContractorBoxProps = { company: PlatformCompany; onChange: CompanyColumns['onContractor'] };

/** The box waits for its own save: of two changes under way, the server would keep the one that it handles last. */
function ContractorBox({ company, onChange }: ContractorBoxProps) {
  const { busy, save } = useSaving();
  const area = useKeptFocus<HTMLDivElement>(busy);
  return (
    <div ref={area}>
      <Checkbox
        label={<span className="sr-only">Contractor: {company.name}</span>}
        checked={Boolean(company.isContractor)}
        disabled={!onChange || busy}
        onChange={(isContractor) => save(() => onChange?.(company, isContractor))}
      />
    </div>
  );
}

const Checklist = ({ checklist, onOpen }: { checklist: VendorComplianceSummaryRow | undefined; onOpen: () => void }) =>
  checklist ? (
    <span className="flex items-center gap-2">
      <ProgressTicks filled={checklist.checklist_filled} total={checklist.checklist_total} />
      <LinkButton className="min-h-6 text-left" onClick={onOpen}>
        {checklist.checklist_status}
      </LinkButton>
    </span>
  ) : (
    '—'
  );

const ProgressTicks = ({ filled, total }: { filled: number; total: number }) => (
  <span aria-hidden="true" className="flex gap-0.5">
    {Array.from({ length: Math.max(total, 1) }, (_, index) => (
      <span key={index} className={`h-3 w-1 rounded-full ${index < filled ? 'bg-success' : 'bg-edge'}`} />
    ))}
  </span>
);
