/*
 * Lays out the page of one client or vendor: a header with its actions, the overview, the activity
 * tabs, the comments and the dialog that is being edited in. `CompanyDetail` holds which dialog is
 * open and one shared saving state, which it hands to the live company and contact dialogs and
 * uses to block further edits while a save runs. Ids decide the path: live companies get the
 * request-backed dialog, documents and channels, others are edited through the callbacks in
 * `actions`. Errors from the parent and from saves meet in one line above the content, while
 * comments keep their own error beside the draft.
 */
import { useEffect, useState } from 'react';
import { companyTypeLabel, isActive, isVendor, known } from '../../companies/company-rules';
import { CompanyDetailsDialog } from '../../companies/edit/CompanyDetailsDialog';
import { ContactModal } from '../../companies/edit/ContactModal';
import { EditCompanyModal } from '../../companies/edit/EditCompanyModal';
import { SlackLinkBox } from '../../connections/slack/SlackLinkBox';
import { DeleteButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { StatusPill } from '../../kit/StatusPill';
import { FailedState, LoadingState } from '../../kit/states';
import { useSaving } from '../../kit/use-saving';
import { describeApiError } from '../../lib/requests/api-error';
import { type DetailComment, DetailCommentsPanel, useCommentDraft } from '../../records/comments/DetailCommentsPanel';
import { CopyRecordLinkButton } from '../../records/page/CopyRecordLinkButton';
import { DetailDashboardSection, detailSectionId } from '../../records/page/DetailDashboardSection';
import { DetailHeader } from '../../records/page/DetailHeader';
import { ManageAccessButton } from '../../records/sharing/ManageAccessButton';
import type { PlatformCompany, PlatformContact } from '../../state/company';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { isLiveId, liveNumber } from '../../state/ids';
import { ROLE_DESCRIPTIONS, roleName } from '../../state/roles';
import type { AccessPatch } from '../../state/sharing';
import type { CompanyActions } from '../company-actions';
import { contractorLine } from '../documents/checklist-rules';
import { useCompanyDocuments } from '../documents/use-company-documents';
import { VendorTeamInvite } from '../vendor/VendorTeamInvite';
import { CompanyActivity, isActivityTab } from './CompanyActivity';
import { CompanyChannelBox } from './CompanyChannelBox';
import { CompanyOverview } from './CompanyOverview';
import { type CompanyRecords, ownWorks } from './company-records';

/** The comments on the open company, or their loading or failed state. */
export type CompanyComments = DetailComment[] | 'loading' | { failed: string; onRetry: () => void };

type CompanyDetailProps = {
  company: PlatformCompany;
  /** All companies that the person may see. */
  companies: PlatformCompany[];
  /** This company's contacts. */
  contacts: PlatformContact[];
  /** This company's projects, invoices and bills. */
  records: CompanyRecords;
  /**
   * Names the part of the page to scroll to. It may also be the name of an activity tab, which is
   * then selected as well.
   */
  section?: string;
  comments: CompanyComments;
  user: WorkspaceUser;
  teamMembers: TeamMember[];
  viewerUserId?: number;
  canManage: boolean;
  actions: CompanyActions;
  /** The error of the last refused change. */
  error: string | null;
  onError: (error: string | null) => void;
  /** Absent if the company can't be deleted. */
  onDelete?: () => void;
  isDeleting: boolean;
};

/** The dialog that is open. Without a contact, it adds a new one. */
type OpenDialog = { edits: 'company' } | { edits: 'contact'; contact?: PlatformContact };

/** The page of one client or vendor. */
export function CompanyDetail({
  company,
  companies,
  contacts,
  records,
  section = 'overview',
  comments,
  user,
  teamMembers,
  viewerUserId,
  canManage,
  actions,
  error,
  onError,
  onDelete,
  isDeleting,
}: CompanyDetailProps) {
  const { id, visibility, access, ownerUserId } = company;
  const { onOpen, onLiveCompaniesChanged, onSaveAccess, onSaveDetails } = actions;
  const [dialog, setDialog] = useState<OpenDialog | null>(null);
  // Several parts below need a numeric id from `liveNumber`, so they are drawn or loaded just for
  // live companies.
  const isLive = isLiveId(id);
  const role = roleName(user.role);
  const isPrivate = visibility === 'private';
  const close = () => setDialog(null);
  // A save goes on after "Cancel". The buttons wait for it, because a dialog that starts from the old values undoes it.
  const saving = useSaving({ onDone: close });
  function openDialog(next: OpenDialog) {
    // Clears the failure of an earlier save, which would otherwise greet the person in the newly
    // opened dialog.
    saving.setError(null);
    setDialog(next);
  }
  // The parent's error comes first. A save error is left out here while a dialog is open, since
  // the dialogs that save through `saving` receive it themselves. If the dialog was closed before
  // its save failed, the error turns up on the page instead.
  const shownError = error ?? (dialog === null ? saving.error : null);
  // Three conditions must hold: a live id, a vendor, and the contractor mark. A client marked as a
  // contractor has no checklist.
  const hasChecklist = isLive && isVendor(company) && Boolean(company.isContractor);
  // A company that isn't live passes null in place of its number. The works are narrowed by
  // `ownWorks` to those of this company before their ids are turned into numbers.
  const documents = useCompanyDocuments({
    companyId: isLive ? liveNumber(id) : null,
    workIds: ownWorks(id, records).map((work) => liveNumber(work.id)),
    hasChecklist,
    onChanged: actions.onDocumentsChanged,
  });
  // After a failed load the compliance line stays empty, even if an older value is still held, so
  // that an outdated state isn't shown as current.
  const compliance = documents.checklist.error ? undefined : documents.checklist.value;

  // Scrolls when the page opens at a section and again when the section changes. The overview
  // needs no scrolling and returns early. Activity tabs share one target: for a tab name the
  // element looked up is that of 'activity', and the tab itself is selected through the `tab` prop
  // further down. A section that isn't on the page is passed over without an error.
  useEffect(() => {
    if (section === 'overview') return;
    const target = detailSectionId(isActivityTab(section) ? 'activity' : section);
    document.getElementById(target)?.scrollIntoView({ behavior: 'smooth', block: 'start' });
  }, [section]);

  // A refused change is caught and put in the page's error line, so the promise given to the
  // access button still resolves. The companies are reported as changed in either case, which lets
  // the list catch up with what was really stored.
  const saveAccess = async (patch: AccessPatch) => {
    onError(null);
    await onSaveAccess?.(id, patch).catch((failure) => onError(describeApiError(failure)));
    onLiveCompaniesChanged();
  };
  // A live company can be edited by anyone who may manage it. One that isn't live also needs
  // `onSaveDetails`, because its dialog has no other way to store the changes.
  const canEdit = canManage && (isLive || Boolean(onSaveDetails));
  return (
    <div className="flex min-h-full flex-1 flex-col">
      <DetailHeader
        backLabel="Contacts"
        onBack={() => {
          // The error belongs to this company's page, so it is cleared before leaving; otherwise
          // it could still show on the next one.
          onError(null);
          onOpen(null);
        }}
        title={company.name}
        badge={<StatusPill>{companyTypeLabel(company.type)}</StatusPill>}
        subtitle={
          <span className="flex items-center gap-2">
            {!isActive(company) && <StatusPill>Inactive</StatusPill>}
            {isPrivate && <StatusPill>Role: {role}</StatusPill>}
            <span className="truncate">{known(company.industry)}</span>
          </span>
        }
      >
        <CopyRecordLinkButton kind="company" id={id} size="sm" />
        {onSaveAccess && (
          <ManageAccessButton
            size="sm"
            noun="client"
            visibility={visibility}
            access={access}
            ownerUserId={ownerUserId}
            user={user}
            teamMembers={teamMembers}
            onSave={saveAccess}
          />
        )}
        {canEdit && (
          <SecondaryButton
            size="sm"
            className="max-md:tap"
            disabled={saving.busy}
            onClick={() => openDialog({ edits: 'company' })}
          >
            Edit
          </SecondaryButton>
        )}
        {onDelete && <DeleteButton size="sm" className="max-md:tap" busy={isDeleting} onClick={onDelete} />}
      </DetailHeader>
      {hasChecklist && (
        <p
          className={`mt-3 h-4 text-xs max-md:px-4 ${compliance?.required_missing.length ? 'text-warning' : 'text-ink-2'}`}
        >
          {compliance && contractorLine(compliance)}
        </p>
      )}
      <div className="grid grid-cols-[minmax(0,1fr)] items-start gap-4 max-md:p-4 md:mt-3 xl:grid-cols-[minmax(0,1fr)_340px]">
        {shownError && (
          <div className="xl:col-span-2">
            <FormError>{shownError}</FormError>
          </div>
        )}
        <div className="grid grid-cols-[minmax(0,1fr)] gap-4">
          <CompanyOverview
            company={company}
            contacts={contacts}
            login={
              isLive &&
              isVendor(company) && (
                <VendorTeamInvite
                  key={loginEmailOf(contacts)}
                  companyId={liveNumber(id)}
                  canInvite={canManage}
                  canAssignTeammateRoles={records.rights.assignRoles}
                  onInvited={actions.onVendorInvited}
                />
              )
            }
            isSaving={saving.busy}
            onEditAddress={isLive && canManage ? () => openDialog({ edits: 'company' }) : undefined}
            onEditContact={isLive && canManage ? (contact) => openDialog({ edits: 'contact', contact }) : undefined}
          />
          <CompanyActivity
            company={company}
            companies={companies}
            records={records}
            documents={documents}
            hasChecklist={hasChecklist}
            canManage={canManage}
            actions={actions}
            tab={isActivityTab(section) ? section : 'work'}
            roleDescription={ROLE_DESCRIPTIONS[role]}
          />
        </div>
        {actions.onAddComment && (
          <Comments
            company={company}
            comments={comments}
            viewerUserId={viewerUserId}
            actions={actions}
            note={isPrivate && !canManage ? ROLE_DESCRIPTIONS[role] : undefined}
          />
        )}
      </div>
      {dialog?.edits === 'company' && isLive && (
        <EditCompanyModal companyId={liveNumber(id)} saving={saving} onClose={close} onSaved={onLiveCompaniesChanged} />
      )}
      {dialog?.edits === 'company' && !isLive && (
        <CompanyDetailsDialog
          company={company}
          owners={teamMembers.filter(({ status }) => status === 'Active')}
          onClose={close}
          onSave={(changes) => {
            // This dialog doesn't go through `saving`: it hands its changes to the parent and
            // closes at once, without waiting for an answer.
            onSaveDetails?.(id, changes);
            close();
          }}
        />
      )}
      {dialog?.edits === 'contact' && (
        <ContactModal
          companyId={liveNumber(id)}
          contact={dialog.contact}
          saving={saving}
          onClose={close}
          onSaved={actions.onContactSaved}
        />
      )}
    </div>
  );
}

/** The address with which a vendor would sign in: the billing contact's, else the first one. */
function loginEmailOf(contacts: PlatformContact[]) {
  // Contacts with a blank email are dropped first, so a billing contact without an address gives
  // way to another contact that has one.
  const reachable = contacts.filter(({ email }) => email.trim());
  // A contact counts as billing through either its single `role` or its list of `roles`. With Ann
  // (no role) before Bob ('Billing'), both with an email, the result is Bob's address. It is
  // undefined if nobody can be reached. The page uses the result as the key of the invite box, so
  // a new address starts that box afresh.
  const billing = reachable.find(({ role, roles }) => role === 'Billing' || roles?.includes('Billing'));
  return (billing ?? reachable[0])?.email;
}

type CommentsProps = Pick<CompanyDetailProps, 'company' | 'comments' | 'viewerUserId' | 'actions'> & {
  /** A note on what the person's role allows on this page. */
  note?: string;
};

/**
 * Draws the comment panel with the chat and Slack boxes above it. The three forms of `comments`
 * are told apart in order: the word 'loading', then an array, and what is left must be the failed
 * state with its retry.
 */
function Comments({ company, comments, viewerUserId, actions, note }: CommentsProps) {
  const { onAddComment, onEditComment, onDeleteComment } = actions;
  // The draft is kept under a key with the company's id, so text typed for one company doesn't
  // appear under another.
  const [draft, setDraft] = useCommentDraft(`company ${company.id}`);
  const [refusal, setRefusal] = useState<string | null>(null);
  /** Rethrows the error that it shows, so that the panel keeps the typed text. */
  const showRefusalOf = async (answer: Promise<unknown> | undefined) => {
    // A new attempt removes the refusal of the last one before its answer is known.
    setRefusal(null);
    try {
      // A missing handler gives undefined here, which awaits without an error and so counts as
      // done.
      await answer;
    } catch (failure) {
      setRefusal(describeApiError(failure));
      throw failure;
    }
  };
  // An empty list gives undefined rather than 0, so the title carries no zero. The same number is
  // the `revision` of the channel and Slack boxes: going from 2 to 3 comments makes the channel
  // box look its channel up again, as a comment may have changed it.
  const count = Array.isArray(comments) && comments.length > 0 ? comments.length : undefined;
  return (
    <DetailDashboardSection
      id="comments"
      title="Comments"
      compact
      count={count}
      className="xl:sticky xl:top-0"
      bodyClassName="flex flex-col gap-3 p-4 [&>div]:flex-none xl:[&>div]:max-h-[calc(100dvh-18rem)]"
    >
      {note && <p className="text-ink-2 text-xs">{note}</p>}
      {isLiveId(company.id) && (
        <>
          <CompanyChannelBox companyId={liveNumber(company.id)} revision={count} />
          <SlackLinkBox subjectType="company" subjectId={liveNumber(company.id)} revision={count} />
        </>
      )}
      {comments === 'loading' ? (
        <LoadingState label="Loading comments…" />
      ) : Array.isArray(comments) ? (
        <DetailCommentsPanel
          comments={comments}
          draft={draft}
          onDraft={setDraft}
          onSubmit={(body) => showRefusalOf(onAddComment?.(company.id, body))}
          viewerUserId={viewerUserId}
          onEditComment={onEditComment && ((commentId, body) => showRefusalOf(onEditComment(commentId, body)))}
          onDeleteComment={onDeleteComment && ((commentId) => showRefusalOf(onDeleteComment(commentId)))}
        />
      ) : (
        <FailedState title="The comments could not be loaded" why={comments.failed} onRetry={comments.onRetry} />
      )}
      <FormError>{refusal}</FormError>
    </DetailDashboardSection>
  );
}
