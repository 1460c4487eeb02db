import { useEffect, useEffectEvent, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { FailedState, LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useOnChange } from '../../kit/use-on-change';
import { useIsMounted, useSaving } from '../../kit/use-saving';
import { answerTogether } from '../../lib/requests/answer-together';
import { BackButton } from '../../records/page/DetailHeader';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { DraftInvoiceDetail } from './DraftInvoiceDetail';
import { AskApprovalDialog, InvoiceDecisionDialog, VoidInvoiceDialog } from './decision-dialogs';
import { getInvoiceFile } from './detail-api';
import { InvoiceApprovedView } from './InvoiceApprovedView';
import { InvoiceOwnerRow } from './InvoiceOwnerRow';
import { IssuedInvoiceDetail } from './IssuedInvoiceDetail';
import { type Detail, type OpenDialog, useOpenedOn } from './invoice-actions';
import { isOpen, needsCustomerAction, viewOf } from './invoice-facts';
import { InvoicePayments } from './RecordPaymentDialog';
import { SendInvoiceDialog } from './SendInvoiceDialog';
import { usePaper } from './use-paper';

type InvoiceDetailProps = {
  invoiceId: number;
  /** Each change of this counter loads the invoice again. */
  reloadToken?: number;
  /** Whether the invoice is known to show its paper, which is then asked for at the same time as the invoice. */
  hasPaper?: boolean;
  onBack: () => void;
  backLabel?: string;
  onChanged: () => void;
  onApprovalsChanged?: () => void;
  onEdit?: () => void;
  onToast: (message: string) => void;
  canManage?: boolean;
  /** Counts only for an invoice that does not say itself whether the person may decide. */
  canApprove?: boolean;
  /** The people offered as approvers. */
  teamMembers?: TeamMember[];
  onApproveMilestone?: () => unknown;
  /** With `accessUser`, the header offers "Manage access". */
  accessUser?: WorkspaceUser;
  accessMembers?: TeamMember[];
  onOpenCompany?: (id: string) => void;
  onOpenWork?: (id: string) => void;
  /** Present while a notice or link asks to remind the customer to finish paying. Calling it ends that request. */
  takeFinishPayingRequest?: () => void;
};

/** The page of one invoice. Another invoice gets a new page, so that no dialog or late answer carries over to it. */
export const InvoiceDetail = (props: InvoiceDetailProps) => <OneInvoice key={props.invoiceId} {...props} />;

function OneInvoice(props: InvoiceDetailProps) {
  const { invoiceId, reloadToken = 0, backLabel = 'Invoices', canManage = true, canApprove = true } = props;
  const { getToken } = useAuth();
  const isMounted = useIsMounted();
  const saving = useSaving<'delete'>();
  const [dialog, setDialog] = useState<OpenDialog | null>(null);
  const load = useLoad(getToken && (() => answerTogether(getInvoiceFile(invoiceId, getToken))), [invoiceId, getToken]);
  const { value: file, loading, reload, put } = load;
  const paper = usePaper(invoiceId, file, Boolean(props.hasPaper) && !load.error);

  useOnChange(reloadToken, reload);

  const isAskedToRemind = Boolean(props.takeFinishPayingRequest && file && !loading);
  const answerRequest = useEffectEvent(() => {
    props.takeFinishPayingRequest?.();
    if (!file || !needsCustomerAction(file.invoice)) return;
    setDialog((now) => now ?? { is: 'mail', kind: 'finish-paying' });
  });
  useEffect(() => {
    if (isAskedToRemind) answerRequest();
  }, [isAskedToRemind]);

  if (!file || !getToken) {
    return (
      <div className="space-y-3 max-md:px-3">
        <div className="flex min-h-12 items-center">
          <BackButton label={backLabel} onBack={props.onBack} />
          <h1 className="sr-only">Invoice</h1>
        </div>
        {load.error ? (
          <FailedState title="This invoice could not be loaded" why={load.error} onRetry={reload} />
        ) : (
          <LoadingState label="Loading…" />
        )}
      </div>
    );
  }

  const detail: Detail = {
    ...file,
    getToken,
    canManage,
    saving,
    reload,
    open: setDialog,
    show: (invoice) => put((now) => ({ ...(now ?? file), invoice })),
    onChanged: props.onChanged,
    onApprovalsChanged: () => props.onApprovalsChanged?.(),
    onToast(message) {
      if (isMounted.current) props.onToast(message);
    },
    onBack() {
      if (isMounted.current) props.onBack();
    },
  };
  const view = viewOf(file.invoice);
  const ownerRow = <InvoiceOwnerRow detail={detail} user={props.accessUser} members={props.accessMembers} />;
  const page = { detail, backLabel, loadError: load.error, paper };
  const close = () => setDialog(null);
  if (dialog && !fits(dialog, view, isOpen(file.invoice))) setDialog(null);

  return (
    <>
      {view === 'draft' && (
        <DraftInvoiceDetail
          {...page}
          ownerRow={ownerRow}
          canApprove={canApprove}
          onEdit={props.onEdit}
          onApproveMilestone={props.onApproveMilestone}
        />
      )}
      {view === 'issued' && <IssuedInvoiceDetail {...page} ownerRow={ownerRow} />}
      {view === 'approved' && (
        <InvoiceApprovedView {...page} onOpenCompany={props.onOpenCompany} onOpenWork={props.onOpenWork} />
      )}
      {dialog && <DetailDialog dialog={dialog} detail={detail} members={props.teamMembers} onClose={close} />}
      <InvoicePayments
        detail={detail}
        onClose={close}
        isDialogOpen={dialog?.is === 'payment'}
        onBalance={(balance, status) =>
          put((now = file) => ({
            ...now,
            balance,
            invoice: { ...now.invoice, balance, status: status ?? now.invoice.status },
          }))
        }
      />
    </>
  );
}

type DetailDialogProps = { dialog: OpenDialog; detail: Detail; members?: TeamMember[]; onClose: () => void };

/** The open dialog, unless it is that of a payment, which has its own check of the open balance. */
function DetailDialog({ dialog, detail, members, onClose }: DetailDialogProps) {
  const frame = { detail: useOpenedOn(detail), onClose };
  return (
    <>
      {dialog.is === 'mail' && <SendInvoiceDialog {...frame} kind={dialog.kind} />}
      {dialog.is === 'ask-approval' && <AskApprovalDialog {...frame} members={members} />}
      {dialog.is === 'decision' && <InvoiceDecisionDialog {...frame} refusal={dialog.refusal} target={dialog.target} />}
      {dialog.is === 'void' && <VoidInvoiceDialog {...frame} />}
    </>
  );
}

/** Whether a dialog still has a purpose after the invoice's status has changed under it. */
function fits({ is }: OpenDialog, view: ReturnType<typeof viewOf>, canBePaid: boolean) {
  if (is === 'payment') return canBePaid;
  if (is === 'void') return view === 'issued';
  if (is === 'ask-approval') return view === 'draft';
  if (is === 'mail') return view !== 'approved';
  return view !== 'issued';
}
