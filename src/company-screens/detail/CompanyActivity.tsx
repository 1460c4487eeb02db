import { isClient, isVendor } from '../../companies/company-rules';
import { PrimaryButton } from '../../kit/Button';
import { EmptyState } from '../../kit/states';
import { Tabs } from '../../kit/Tabs';
import { formatDate } from '../../lib/formats/dates';
import { joinParts } from '../../lib/formats/names';
import { detailSectionId } from '../../records/page/DetailDashboardSection';
import type { PlatformCompany } from '../../state/company';
import { formatWholeInvoiceMoney } from '../../state/currencies';
import { isLiveId, liveNumber } from '../../state/ids';
import { amountCurrency, invoicesOfWork } from '../../work/work-facts';
import type { ActivityTab, CompanyActions } from '../company-actions';
import { CompanyDocumentsPanel } from '../documents/CompanyDocumentsPanel';
import type { CompanyDocuments } from '../documents/use-company-documents';
import { CompanyMoney } from './CompanyMoney';
import { type CompanyRecords, ownWorks } from './company-records';
import { RecordRows } from './RecordRows';
import { VendorBillButtons } from './VendorBillButtons';

const LABELS: Record<ActivityTab, string> = { work: 'Projects', financials: 'Money', documents: 'Documents' };
export const isActivityTab = (section: string): section is ActivityTab => Object.hasOwn(LABELS, section);

type CompanyActivityProps = {
  company: PlatformCompany;
  /** All companies that the person may see. A project that is only linked has the currency of another one. */
  companies: PlatformCompany[];
  tab: ActivityTab;
  /** This company's records. */
  records: CompanyRecords;
  documents: CompanyDocuments;
  hasChecklist: boolean;
  /** What the person's role allows, in a sentence. Undefined for a role of the organization's own. */
  roleDescription?: string;
  canManage: boolean;
  actions: CompanyActions;
};

/** The tabs with a company's projects, money and documents. */
export function CompanyActivity(props: CompanyActivityProps) {
  const { company, tab, records, documents, actions } = props;
  const { works, invoices, bills } = records;
  const { onTab, onCreateWork } = actions;
  const counts: Record<ActivityTab, number> = {
    work: works.rows.length,
    financials: (isClient(company) ? invoices.rows.length : 0) + (isVendor(company) ? bills.rows.length : 0),
    documents: (documents.files ?? documentsOfWorks(company, records)).length,
  };
  return (
    <section
      id={detailSectionId('activity')}
      aria-label="Activity"
      className="@container relative scroll-mt-16 rounded-lg border border-line bg-panel shadow-card"
    >
      <h2 className="sr-only">Activity</h2>
      <div className="relative">
        <Tabs
          label="Activity"
          active={tab}
          onTab={(id) => onTab?.(id)}
          tabs={(Object.keys(LABELS) as ActivityTab[]).map((id) => ({
            id,
            label: LABELS[id],
            count: counts[id] || undefined,
          }))}
          keepsRoomForCounts
        />
        {tab === 'work' && onCreateWork && isClient(company) && (
          <div className="@md:absolute top-2 right-4 flex justify-end @max-md:px-4 @max-md:pt-3">
            <PrimaryButton size="sm" className="max-md:tap" onClick={() => onCreateWork()}>
              Create project
            </PrimaryButton>
          </div>
        )}
        {tab === 'financials' && isVendor(company) && <VendorBillButtons company={company} actions={actions} />}
      </div>
      <div role="tabpanel" aria-label={LABELS[tab]} className="overflow-clip rounded-b-lg">
        <TabContent {...props} />
      </div>
    </section>
  );
}

function TabContent(props: CompanyActivityProps) {
  const { company, companies, tab, records, documents, hasChecklist, roleDescription, canManage, actions } = props;
  if (tab === 'work') {
    return (
      <RecordRows
        noun="projects"
        list={records.works}
        empty="No projects yet."
        draw={(work) => {
          const { name, stage, dueDate, value, companyId, companyName } = work;
          const invoices = invoicesOfWork(work, records.invoices.rows, records.works.rows);
          return {
            title: name,
            detail: joinParts([stage, `Due ${formatDate(dueDate)}`, companyId !== company.id && companyName]),
            amount: formatWholeInvoiceMoney(value, amountCurrency(work, invoices, companies)),
          };
        }}
        onOpen={actions.onOpenWork}
      />
    );
  }
  if (tab === 'financials' && isMoneyHidden(company, records)) {
    return (
      <div className="p-4">
        <EmptyState
          title="No access to money"
          detail={joinParts([roleDescription, 'Bills and invoices you cannot open with this role stay hidden.'], ' ')}
        />
      </div>
    );
  }
  if (tab === 'financials') {
    return <CompanyMoney company={company} records={records} canManage={canManage} actions={actions} />;
  }
  if (isLiveId(company.id)) {
    return (
      <CompanyDocumentsPanel
        compact
        companyId={liveNumber(company.id)}
        documents={documents}
        canManage={canManage}
        vendorMode={hasChecklist}
        onAddressSaved={() => actions.onLiveCompaniesChanged()}
        onOpenDocument={actions.onOpenDocument}
      />
    );
  }
  return (
    <RecordRows
      noun="documents"
      list={{ rows: documentsOfWorks(company, records), status: 'ready' }}
      empty="No documents yet."
      draw={({ name, type, date }) => ({ title: name, detail: joinParts([type, formatDate(date)]) })}
    />
  );
}

const documentsOfWorks = ({ id }: PlatformCompany, records: CompanyRecords) =>
  ownWorks(id, records).flatMap((work) => work.documents);

function isMoneyHidden(company: PlatformCompany, { rights }: CompanyRecords) {
  const hidesInvoices = isClient(company) && !rights.viewInvoices;
  const hidesBills = isVendor(company) && !rights.viewBills;
  return company.visibility === 'private' && (hidesInvoices || hidesBills);
}
