import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { SecondaryButton } from '../../kit/Button';
import { LoadFailure } from '../../kit/LoadFailure';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { duringPress } from '../../lib/requests/presses';
import { createExpenseReport, getExpenseReport } from '../expense-api';
import { type ExpenseReport, isEditable } from '../expense-report';
import { type ReviewOutcomes, ReviewStep } from './ReviewStep';
import { readReceipts } from './read-receipts';
import { type UploadInputs, UploadStep } from './UploadStep';
import { useReceiptUploads } from './use-receipt-uploads';

type WizardProps = UploadInputs &
  ReviewOutcomes & {
    /** The report to continue. Without it, a new draft is started. */
    resumeReportId?: number;
    /** The review step needs the whole content area. */
    onEnterReview: () => void;
  };

const hasRows = ({ review }: ExpenseReport) => Boolean(review?.receipts?.length);
const isReviewable = (report: ExpenseReport) =>
  hasRows(report) || report.status === 'review' || report.receipts.length > 0;

async function resume(id: number, getToken: TokenGetter, onReading: () => void) {
  const report = await getExpenseReport(id, getToken);
  if (!isEditable(report)) throw new Error('This report is already confirmed.');
  if (hasRows(report) || report.receipts.length === 0) return report;
  onReading();
  return readReceipts(id, {}, getToken);
}

/** Leads from receipt files to a confirmed report. Mount a fresh wizard for every report. */
export function NewExpenseReportWizard({
  resumeReportId,
  onEnterReview,
  onSavedForLater,
  onDone,
  ...inputs
}: WizardProps) {
  const { getToken, onCancel } = inputs;
  const { me } = useAuth();
  const uploads = useReceiptUploads(getToken);
  const [isReading, setIsReading] = useState(false);
  const [form] = useState({});
  const [reviewed, setReviewed] = useState<ExpenseReport | null>(null);
  const enterReview = (report: ExpenseReport) => {
    setReviewed(report);
    onEnterReview();
  };
  const start = useLoad(
    () =>
      resumeReportId
        ? resume(resumeReportId, getToken, () => setIsReading(true))
        : duringPress(form, () => createExpenseReport(me?.user.id, getToken)),
    [],
    {
      onLoaded(report) {
        if (isReviewable(report)) enterReview(report);
      },
    },
  );

  if (reviewed)
    return (
      <ReviewStep
        report={reviewed}
        uploads={uploads}
        getToken={getToken}
        onCancel={onCancel}
        onSavedForLater={onSavedForLater}
        onDone={onDone}
      />
    );
  if (resumeReportId && !start.value) {
    return (
      <div className="flex flex-col items-center">
        {start.error ? (
          <div className="py-10">
            <LoadFailure onRetry={start.reload}>{start.error}</LoadFailure>
          </div>
        ) : (
          <LoadingState label={isReading ? 'Reading receipts…' : 'Loading report…'} />
        )}
        <SecondaryButton onClick={onCancel}>{start.error ? 'Back' : 'Cancel'}</SecondaryButton>
      </div>
    );
  }
  return <UploadStep {...inputs} start={start} uploads={uploads} onRead={enterReview} />;
}
