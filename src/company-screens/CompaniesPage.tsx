import { Suspense, useState } from 'react';
import { type Audience, HIDDEN_COMPANIES, isOfAudience } from '../companies/company-rules';
import { PrimaryButton } from '../kit/Button';
import { FormError } from '../kit/fields/Field';
import { late } from '../kit/late';
import { SectionTitle } from '../kit/SectionTitle';
import { EmptyState, FailedState, LoadingState } from '../kit/states';
import { Tabs } from '../kit/Tabs';
import { useListPlace } from '../records/page/use-list-place';
import type { PlatformCompany, PlatformContact } from '../state/company';
import type { TeamMember, WorkspaceUser } from '../state/data';
import { CompanyList } from './CompanyList';
import type { CompanyActions } from './company-actions';
import type { VendorFacts } from './company-columns';
import type { CompanyComments } from './detail/CompanyDetail';
import { type CompanyRecords, recordsOf } from './detail/company-records';
import { useCompanyView } from './use-company-view';
import { useDeleting } from './use-deleting';

const CompanyDetail = late(async () => (await import('./detail/CompanyDetail')).CompanyDetail);

/** Fetches the code of a company's page ahead of the first press on a row. */
export const fetchCompanyDetail = CompanyDetail.fetch;

type CompaniesPageProps = {
  audience: Audience;
  /** With `onAudienceChange`, the page offers a choice between clients and vendors. */
  onAudienceChange?: (audience: Audience) => void;
  /** Whether the page is inside another screen that has its own title. */
  embedded?: boolean;
  /** The companies that the person may see. */
  companies: PlatformCompany[];
  /** The contacts of all companies. */
  contacts: PlatformContact[];
  /** The load status of `companies`. Rows that have loaded stay visible after a failure. */
  status: 'loading' | 'ready' | { failed: string };
  onRetry?: () => void;
  vendorFacts: VendorFacts;
  openId: string | null;
  /** The section of the open company's page to show. */
  section?: string;
  comments: CompanyComments;
  records: CompanyRecords;
  user: WorkspaceUser;
  teamMembers: TeamMember[];
  viewerUserId?: number;
  canManage: boolean;
  /** Whether the person's role hides all companies. */
  isHidden?: boolean;
  actions: CompanyActions;
};

const TITLES: Record<Audience, { title: string; subtitle: string; none: string; create: string }> = {
  vendors: {
    title: 'Vendors',
    subtitle: 'Vendors you pay and request bills from.',
    none: 'No vendors',
    create: '+ New vendor',
  },
  clients: {
    title: 'Clients',
    subtitle: 'Customers you invoice and work with.',
    none: 'No clients',
    create: '+ New client',
  },
  all: {
    title: 'Company',
    subtitle: 'Clients you invoice, vendors you pay — or both.',
    none: 'No companies',
    create: '+ New company',
  },
};
const AUDIENCES = [
  { id: 'all', label: 'All' },
  { id: 'clients', label: 'Clients' },
  { id: 'vendors', label: 'Vendors' },
] as const;

/** The list of clients or vendors, or the page of the open company. */
export function CompaniesPage(props: CompaniesPageProps) {
  const { audience, onAudienceChange, embedded = false, companies, contacts, status, onRetry, openId, actions } = props;
  const { user, teamMembers, canManage } = props;
  const view = useCompanyView();
  /** The error of a refused change, and the company on whose page it shows (null for the list). */
  const [refusal, setRefusal] = useState<{ openId: string | null; why: string } | null>(null);

  const refuse = (why: string | null) => setRefusal(why === null ? null : { openId, why });
  const error = refusal?.openId === openId ? refusal.why : null;
  const deleting = useDeleting(actions, props.records, refuse);
  const open = companies.find((company) => company.id === openId && isOfAudience(audience, company));
  const holder = useListPlace(open?.id ?? null);
  if (open) {
    return (
      <div ref={holder} className="flex flex-1 flex-col">
        <Suspense fallback={<LoadingState label="Loading company…" />}>
          <CompanyDetail
            key={open.id}
            company={open}
            companies={companies}
            contacts={contacts.filter(({ companyId }) => companyId === open.id)}
            section={props.section}
            comments={props.comments}
            records={recordsOf(open.id, props.records)}
            user={user}
            teamMembers={teamMembers}
            viewerUserId={props.viewerUserId}
            canManage={canManage}
            actions={actions}
            error={error}
            onError={refuse}
            onDelete={deleting.canDelete(open) ? () => deleting.deleteCompanyRecord(open) : undefined}
            isDeleting={deleting.deletingId === open.id}
          />
        </Suspense>
      </div>
    );
  }
  if (openId !== null && status === 'loading') return <LoadingState label="Loading company…" />;

  const { title, subtitle, none, create } = TITLES[audience === 'all' && !onAudienceChange ? 'clients' : audience];
  const count = (of: Audience) => companies.filter((company) => isOfAudience(of, company)).length;
  return (
    <div ref={holder} className="grid grid-cols-[minmax(0,1fr)] gap-4">
      {!embedded && (
        <SectionTitle
          title={title}
          subtitle={subtitle}
          action={actions.onCreate && <PrimaryButton onClick={actions.onCreate}>{create}</PrimaryButton>}
        />
      )}
      <FormError>{error}</FormError>
      {onAudienceChange && companies.length > 0 && (
        <Tabs
          label="Companies"
          active={audience}
          onTab={onAudienceChange}
          tabs={AUDIENCES.map((tab) => ({ ...tab, count: count(tab.id) }))}
        />
      )}
      {count(audience) > 0 ? (
        <CompanyList
          audience={audience}
          companies={companies}
          vendorFacts={props.vendorFacts}
          view={view}
          user={user}
          teamMembers={teamMembers}
          canManage={canManage}
          actions={actions}
          deleting={deleting}
        />
      ) : (
        <NoCompanies
          status={status}
          onRetry={onRetry}
          title={companies.length > 0 ? none : 'No companies'}
          mayCreate={actions.onCreate !== undefined}
          isHidden={props.isHidden}
        />
      )}
    </div>
  );
}

type NoCompaniesProps = Pick<CompaniesPageProps, 'status' | 'onRetry' | 'isHidden'> & {
  title: string;
  mayCreate: boolean;
};

/** Says why no company is listed. */
function NoCompanies({ status, onRetry, title, mayCreate, isHidden }: NoCompaniesProps) {
  if (status === 'loading') return <LoadingState label="Loading companies…" />;
  if (status !== 'ready') {
    return <FailedState title="The companies could not be loaded" why={status.failed} onRetry={onRetry} />;
  }
  if (mayCreate) {
    return (
      <EmptyState title={title} detail="Add a company to get started. Someone can be a client, a vendor, or both." />
    );
  }
  return (
    <EmptyState title={title} detail={isHidden ? HIDDEN_COMPANIES : 'Companies you work with will show up here.'} />
  );
}
