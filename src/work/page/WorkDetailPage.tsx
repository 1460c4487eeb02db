/*
 * Lays out one work record: a header with its actions, an overview, a card that switches between
 * money and documents, and a column of comments. Data comes in through props and changes go out
 * through callbacks; the page itself holds just the comment draft and whether the edit dialog is
 * open. The tab is controlled from outside: a click reports through onDetailTab, and the detailTab
 * that comes back picks the panel and may scroll the page. Optional props double as switches,
 * because Edit, Manage access and Delete appear when their prop is given and their other
 * conditions hold.
 */
import { use, useEffect, useState } from 'react';
import { AuthContext } from '../../auth/AuthProvider';
import { SlackLinkBox } from '../../connections/slack/SlackLinkBox';
import { DeleteButton, SecondaryButton } from '../../kit/Button';
import { StatusPill } from '../../kit/StatusPill';
import { Tabs } from '../../kit/Tabs';
import { DetailCommentsPanel, useCommentDraft } from '../../records/comments/DetailCommentsPanel';
import { CopyRecordLinkButton } from '../../records/page/CopyRecordLinkButton';
import { DetailDashboardSection, detailSectionId } from '../../records/page/DetailDashboardSection';
import { DetailHeader } from '../../records/page/DetailHeader';
import { ManageAccessButton } from '../../records/sharing/ManageAccessButton';
import type { PlatformBill } from '../../state/bill';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { isLiveId, liveNumber } from '../../state/ids';
import type { PlatformInvoice } from '../../state/invoice';
import { may } from '../../state/roles';
import type { AccessPatch } from '../../state/sharing';
import type { PlatformWork } from '../../state/work';
import { workPartyLabel } from '../../state/work-updates';
import { BillingPlanAndInvoices } from '../billing/BillingPlanAndInvoices';
import { WorkBills } from '../billing/WorkMoneyLists';
import { amountCurrency, type Client, currencyOf } from '../work-facts';
import { attentionTone, stageLabel } from '../work-labels';
import { EditWorkDialog } from './EditWorkDialog';
import { type WorkDocumentActions, WorkDocumentsPanel } from './WorkDocumentsPanel';
import { WorkOverview } from './WorkOverview';
import type { WorkSaving } from './work-form';

/**
 * Includes the document actions, so that the props can be spread whole into WorkDocumentsPanel.
 */
type WorkDetailPageProps = WorkDocumentActions & {
  work: PlatformWork;
  /** The chosen tab, or the section to scroll to. */
  detailTab: string;
  /**
   * Reports one of the two real tabs, while detailTab may be another string, such as a section
   * name from the address.
   */
  onDetailTab: (tab: 'financials' | 'documents') => void;
  onBack?: () => void;
  onToast: (message: string) => void;
  /**
   * Wins over onBack: the header then gets no back handler, even when one was passed.
   */
  hideBack?: boolean;
  hideCosts?: boolean;
  /** The viewer's role, given for a private work. */
  accessRole?: string;
  /**
   * Manage access needs onSaveAccess, accessUser and teamMembers together. Leaving out one of the
   * three hides the button.
   */
  accessUser?: WorkspaceUser;
  /**
   * Also supplies the owners that the edit dialog offers and the names in the overview. Both get
   * an empty list when it is missing.
   */
  teamMembers?: TeamMember[];
  /** The clients that the edit dialog offers. */
  companies?: Client[];
  invoices?: PlatformInvoice[];
  bills?: PlatformBill[];
  /** What to say of a list that is still loading, has failed to load, or may not be seen. */
  unknown?: { invoices?: string; bills?: string };
  onOpenInvoice?: (id: string) => void;
  onOpenBill?: (id: string) => void;
  onRequestBill?: () => void;
  onBillingActivated?: () => void;
  onSaveAccess?: (patch: AccessPatch) => unknown;
  /**
   * Not enough by itself to show the Delete button: the work must also have canDelete set.
   */
  onDelete?: () => void;
  /**
   * Without it there is no Edit button and no dialog, whatever the viewer's role allows.
   */
  saving?: WorkSaving;
  /** These three reject when they fail, so that what was typed stays. */
  onAddComment?: (text: string) => unknown;
  onEditComment?: (id: number, text: string) => Promise<unknown>;
  onDeleteComment?: (id: number) => Promise<unknown>;
};

/** The page of one quote or project. Give it the work's id as its key. It also stands on pages without a session. */
export function WorkDetailPage(props: WorkDetailPageProps) {
  const { work, detailTab, accessRole, accessUser, teamMembers, invoices = [], bills = [], onToast } = props;
  const { companies = [], saving, onSaveAccess, onDelete, onOpenInvoice } = props;
  // The currency of the billing plan, looked up from the client alone. The overview's amount uses
  // amountCurrency instead, which also takes the invoices into account.
  const currency = currencyOf(work.companyId, companies);
  // Both the context and its session may be missing, so user can be undefined. The role, the Slack
  // box and the comments panel below all have to cope with that.
  const user = use(AuthContext)?.me?.user;
  // The draft's key contains the work's id, so that text typed for one work is not offered on
  // another.
  const [draft, setDraft] = useCommentDraft(`work ${work.id}`);
  const [isEditing, setEditing] = useState(false);
  // The role on this work goes before the role in the workspace, and 'Business' stands in when
  // neither is known. The permissions still come from the signed-in user, even when accessRole
  // replaces the role.
  const person = { role: accessRole ?? user?.role ?? 'Business', permissions: user?.permissions };
  // Decides on uploads and on confirming the billing plan. It limits Edit just for a viewer with
  // an accessRole; without one, the saving prop is enough to show the button.
  const canManage = may('manage_works', person);
  // Any value other than 'documents' shows the money panel, so section names such as 'comments' or
  // 'activity' still leave a valid tab active.
  const tab = detailTab === 'documents' ? 'documents' : 'financials';

  // Runs after the first render and after each change of detailTab, when the sections are already
  // in the DOM and can be found by id.
  useEffect(() => {
    // These values leave the scroll position alone. 'financials' is among them, so switching back
    // to the money tab does not move the page.
    if (['overview', 'financials', 'activity'].includes(detailTab)) return;
    // 'comments' goes to the comments, and what is left, such as 'documents', goes to the card
    // with the tabs. An id that matches no element is ignored by the optional call below.
    const section = document.getElementById(detailSectionId(detailTab === 'comments' ? 'comments' : 'activity'));
    section?.scrollIntoView({ behavior: 'smooth', block: 'start' });
  }, [detailTab]);

  // Passed to the comments panel as onSubmit. It must return the promise, so that the panel learns
  // of a failure and can keep the draft.
  const post = async (text: string) => {
    // A rejection leaves the function here, so the toast below appears only after the comment has
    // been accepted.
    await props.onAddComment?.(text);
    onToast('Comment posted');
  };

  // Counts are written as `length || undefined`, so that an empty list passes no count instead of
  // a 0. The Slack box needs a signed-in user and a live id, because liveNumber turns that id into
  // the server's number; its revision is the number of comments and so changes when one is added
  // or removed. The edit dialog is mounted while it is open, so each opening starts with fresh
  // state.
  return (
    <div className="@container/work flex flex-col md:gap-3">
      <DetailHeader
        backLabel="Projects"
        onBack={props.hideBack ? undefined : props.onBack}
        title={work.name}
        badge={<StatusPill tone={attentionTone(work.attention)}>{stageLabel(work.stage)}</StatusPill>}
        subtitle={workPartyLabel(work) + (accessRole ? ` · Your role: ${accessRole}` : '')}
      >
        <CopyRecordLinkButton size="sm" kind="work" id={work.id} />
        {saving && (!accessRole || canManage) && (
          <SecondaryButton size="sm" className="max-md:tap" onClick={() => setEditing(true)}>
            Edit
          </SecondaryButton>
        )}
        {onSaveAccess && accessUser && teamMembers && (
          <ManageAccessButton
            size="sm"
            noun="work"
            visibility={work.visibility}
            access={work.access}
            ownerUserId={work.ownerUserId}
            user={accessUser}
            teamMembers={teamMembers}
            onSave={onSaveAccess}
          />
        )}
        {onDelete && work.canDelete && <DeleteButton size="sm" className="max-md:tap" onClick={() => onDelete()} />}
      </DetailHeader>

      <div className="grid grid-cols-1 items-start gap-4 max-md:p-4 @4xl/work:grid-cols-[minmax(0,1fr)_340px]">
        <div className="grid grid-cols-1 gap-4">
          <WorkOverview
            work={work}
            currency={amountCurrency(work, invoices, companies)}
            teamMembers={teamMembers ?? []}
            invoices={invoices}
          />
          <div
            id={detailSectionId('activity')}
            className="scroll-mt-4 rounded-lg border border-line bg-panel shadow-card"
          >
            <Tabs
              label="Project"
              active={tab}
              onTab={props.onDetailTab}
              tabs={[
                { id: 'financials', label: 'Money', count: invoices.length + bills.length || undefined },
                { id: 'documents', label: 'Documents', count: work.documents.length || undefined },
              ]}
            />
            <div id={detailSectionId(tab)} className="divide-y divide-line">
              {tab === 'documents' ? (
                <WorkDocumentsPanel {...props} canManage={canManage} />
              ) : (
                <>
                  <BillingPlanAndInvoices
                    work={work}
                    canConfirm={canManage}
                    canChangeInvoices={may('manage_invoices', person)}
                    teamMembers={teamMembers}
                    invoices={invoices}
                    unknownInvoices={props.unknown?.invoices}
                    onOpenInvoice={onOpenInvoice}
                    onToast={onToast}
                    currency={currency}
                    onActivated={props.onBillingActivated}
                  />
                  {!props.hideCosts && (
                    <WorkBills
                      unknown={props.unknown?.bills}
                      bills={bills}
                      onOpen={props.onOpenBill}
                      onRequest={props.onRequestBill}
                    />
                  )}
                </>
              )}
            </div>
          </div>
        </div>
        <DetailDashboardSection
          id="comments"
          title="Comments"
          compact
          count={work.comments.length || undefined}
          className="@4xl/work:sticky @4xl/work:top-0"
          bodyClassName="flex flex-col gap-3 p-4 @4xl/work:[&>div]:max-h-[calc(100dvh-17rem)] [&>div]:flex-none"
        >
          {user && isLiveId(work.id) && (
            <SlackLinkBox subjectType="work" subjectId={liveNumber(work.id)} revision={work.comments.length} />
          )}
          <DetailCommentsPanel
            comments={work.comments}
            draft={draft}
            onDraft={setDraft}
            onSubmit={post}
            viewerUserId={user?.id}
            onEditComment={props.onEditComment}
            onDeleteComment={props.onDeleteComment}
          />
        </DetailDashboardSection>
      </div>

      {isEditing && saving && (
        <EditWorkDialog
          work={work}
          companies={companies}
          owners={teamMembers ?? []}
          onClose={() => setEditing(false)}
          saving={saving}
        />
      )}
    </div>
  );
}
