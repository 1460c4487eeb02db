import { useNavigate } from 'react-router';
import { buttonClass, DeleteButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { LoadFailure } from '../../kit/LoadFailure';
import { Surface } from '../../kit/Surface';
import { EmptyState, LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useIsMounted, useSaving } from '../../kit/use-saving';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { pluralize } from '../../lib/formats/plural';
import { asShown } from '../../lib/requests/same-record';
import { ifThere, rowOf } from '../../lib/requests/writes';
import {
  createNewsletterIssue,
  deleteNewsletterIssue,
  duplicateNewsletterIssue,
  fetchNewsletterIssues,
  type NewsletterIssue,
} from '../../newsletter/newsletter-api';
import { ADMIN } from '../../site-frame/admin-addresses';
import { Link } from '../../site-frame/Link';
import { AdminShell } from '../AdminShell';
import { CONSOLE_PAGES } from '../console-pages';
import type { ScreenProps } from '../screen-props';
import { confirmDeletion, contentOf, metaLine } from './campaign';

const NEW_CAMPAIGN = { subject: 'Untitled newsletter', html_body: '<p></p>' };

export function NewsletterIssuesPage({ getToken, guarded }: ScreenProps) {
  const navigate = useNavigate();
  const isMounted = useIsMounted();
  const list = useLoad(() => guarded(fetchNewsletterIssues(getToken)), [getToken]);
  useUnseenWrites(list.reload);
  const { busy, error, save } = useSaving();
  const issues = list.value;

  const open = (make: () => Promise<NewsletterIssue>) =>
    save(async () => {
      const { id } = await make();
      if (isMounted.current) await navigate(`${ADMIN.issue(id)}/`);
    });
  async function remove(issue: NewsletterIssue) {
    if (!(await confirmDeletion(issue))) return;
    await save(async () => {
      await asShown({
        shown: issue,
        read: () => ifThere(fetchNewsletterIssues(getToken).then((rows) => rowOf(rows, issue.id))),
        sees: contentOf,
        show: (now) => list.put((rows) => (rows ?? []).map((row) => (row.id === now.id ? now : row))),
        what: 'This campaign',
      });
      await deleteNewsletterIssue(issue.id, getToken);
      list.put((now) => (now ?? []).filter(({ id }) => id !== issue.id));
    });
  }

  return (
    <AdminShell
      {...CONSOLE_PAGES.issues.heading}
      actions={
        issues && (
          <PrimaryButton busy={busy} onClick={() => open(() => createNewsletterIssue(NEW_CAMPAIGN, getToken))}>
            {busy ? 'Creating…' : 'New campaign'}
          </PrimaryButton>
        )
      }
    >
      {list.error && <LoadFailure onRetry={list.reload}>Could not load issues: {list.error}</LoadFailure>}
      <FormError>{error}</FormError>
      {list.loading && !issues && <LoadingState label="Loading…" />}
      {issues && <p className="figures -mb-3 text-ink-3 text-xs">{pluralize(issues.length, 'campaign')}</p>}
      {issues?.length === 0 && (
        <EmptyState title="No campaigns yet" detail="Create a draft, paste HTML or edit in the canvas, then Release." />
      )}
      {issues && issues.length > 0 && (
        <Surface>
          <ul className="divide-y divide-line">
            {issues.map((issue) => (
              <li key={issue.id} className="flex flex-wrap items-center gap-x-4 gap-y-2 px-4 py-2.5">
                <Link to={ADMIN.issue(issue.id)} className="group min-w-0 flex-1 basis-64 rounded-sm">
                  <span className="block truncate font-medium group-hover:underline">
                    {issue.subject || 'Untitled'}
                  </span>
                  <span className="figures block text-ink-3 text-xs capitalize">{metaLine(issue)}</span>
                </Link>
                <div className="flex gap-1.5">
                  <Link to={ADMIN.issue(issue.id)} className={buttonClass('secondary', 'sm', 'tap')}>
                    Open
                  </Link>
                  <SecondaryButton
                    size="sm"
                    className="tap"
                    disabled={busy}
                    onClick={() => open(() => duplicateNewsletterIssue(issue.id, getToken))}
                  >
                    Duplicate
                  </SecondaryButton>
                  <DeleteButton size="sm" className="tap" disabled={busy} onClick={() => remove(issue)} />
                </div>
              </li>
            ))}
          </ul>
        </Surface>
      )}
    </AdminShell>
  );
}
