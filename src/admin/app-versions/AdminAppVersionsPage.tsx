/*
 * Lists the app versions of each platform for an admin, who can add, publish, force or remove them
 * here. The rows come from one load, and the writes on a listed row go through `change`, which
 * locks that row, sends the request, keeps a failure as text and reloads the list. Nothing edits
 * the loaded rows in place, so a tick box shows the last loaded state and not the click. Forcing
 * an update, unpublishing a forced version and removing a version ask for confirmation first.
 */
import { useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { TickBox } from '../../kit/fields/TickBox';
import { AlertTriangleIcon } from '../../kit/icons';
import { LoadFailure } from '../../kit/LoadFailure';
import { askConfirm } from '../../kit/pop-ups/ask';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { formatDateTime } from '../../lib/formats/dates';
import { describeApiError } from '../../lib/requests/api-error';
import { isSafeLink } from '../../lib/untrusted/safe-link';
import { AdminShell } from '../AdminShell';
import { CONSOLE_PAGES } from '../console-pages';
import type { ScreenProps } from '../screen-props';
import { type Column, Table } from '../Table';
import { AddVersionForm } from './AddVersionForm';
import { PLATFORM_OPTIONS, platformLabel, versionName } from './app-version';
import {
  type AppVersion,
  listAppVersions,
  removeAppVersion,
  saveVersionFlags,
  type VersionFlags,
} from './app-version-api';

export function AdminAppVersionsPage({ getToken, guarded }: ScreenProps) {
  const list = useLoad(() => guarded(listAppVersions(getToken)), [getToken]);
  useUnseenWrites(list.reload);
  // A list and not one id, because writes on several rows can overlap, and each should lock just
  // the controls of its own row.
  const [busyIds, setBusyIds] = useState<number[]>([]);
  const [error, setError] = useState<string | null>(null);

  // Takes a function instead of a promise, so the row is locked and the old error cleared before
  // the request starts. Callers can await it without catching: a failed request ends up in
  // `error`.
  async function change({ id }: AppVersion, send: () => Promise<unknown>) {
    // The updater form matters when writes overlap. With row 3 busy, starting row 7 gives [3, 7],
    // and when row 3 ends [7] is left. Working from the `busyIds` of the render would lose one of
    // those steps.
    setBusyIds((ids) => [...ids, id]);
    setError(null);
    // The failure is caught here so that the next two steps still run. Otherwise a rejected
    // request would leave the row locked.
    await send().catch((failure) => setError(describeApiError(failure)));
    setBusyIds((ids) => ids.filter((other) => other !== id));
    // The list is read again after a failure too, so the boxes go by what the server holds rather
    // than by what was asked for.
    list.reload();
  }
  // Sends just the flags it is given: `{ published: true }` says nothing about `force_update`.
  const setFlags = (row: AppVersion, flags: VersionFlags) =>
    change(row, () => saveVersionFlags(row.id, flags, getToken));

  // Unticking a forced version gets past the first line, asks, and then sends both flags as false
  // in one request. That keeps the rule that a forced version is a published one. If the admin
  // declines, nothing is sent and the box stays ticked.
  async function setVersionPublished(row: AppVersion, published: boolean) {
    if (published || !row.force_update) return setFlags(row, { published });
    const name = versionName(row);
    const message = `${name} is a forced update. Unpublishing it also stops forcing it, so people on older versions can use the app again.`;
    if (await askConfirm({ title: `Unpublish ${name}?`, message, confirmLabel: 'Unpublish' }))
      await setFlags(row, { published: false, force_update: false });
  }

  // Asks only when forcing is turned on, since that shuts people on older versions out. Turning it
  // off is sent at once.
  async function setVersionForced(row: AppVersion, force_update: boolean) {
    const { platform, version } = row;
    // iOS users update through the App Store and Android users through the version's own download
    // link, so the thing to check beforehand differs.
    const ready = platform === 'ios' ? 'is live in the App Store.' : 'is uploaded and its download link works.';
    const question = {
      title: `Force everyone below ${versionName(row)} to update?`,
      message: `People on an older ${platformLabel(platform)} version will not be able to use the app until they install ${version}. Only do this once ${version} ${ready}`,
      confirmLabel: 'Force update',
    };
    // The order counts: with `force_update` false the left side is already true, so the question
    // never opens.
    if (!force_update || (await askConfirm(question))) await setFlags(row, { force_update });
  }

  async function remove(row: AppVersion) {
    const name = versionName(row);
    // Removing a forced version also ends the lockout of older versions, so the question says so.
    // Other versions get the plain consequence.
    const message = row.force_update
      ? `${name} is a forced update. Removing it stops forcing it.`
      : 'The apps stop being told about this version.';
    if (await askConfirm({ title: `Remove ${name}?`, message, confirmLabel: 'Remove' }))
      await change(row, () => removeAppVersion(row.id, getToken));
  }

  // Built on each render, because the cells read the current `busyIds` and call the handlers
  // above.
  const columns: Column<AppVersion>[] = [
    { head: 'Version', cell: (row) => row.version, className: 'figures w-24 font-medium text-ink' },
    {
      head: 'Published',
      className: 'w-24',
      // `wanted` is the state the admin asks for. The box itself follows `row.published`, so it
      // changes when the reloaded list arrives.
      cell: (row) => (
        <span className="flex">
          <TickBox
            name={`Published: ${versionName(row)}`}
            checked={row.published}
            disabled={busyIds.includes(row.id)}
            onChange={(wanted) => setVersionPublished(row, wanted)}
          />
        </span>
      ),
    },
    {
      head: 'Forced update',
      className: 'w-36',
      // Forcing needs a published version, so the box is disabled until then, and the hint shows
      // both as text and as a tooltip.
      cell: (row) => (
        <span
          title={row.published ? undefined : 'Publish it first'}
          className="flex items-center gap-2 whitespace-nowrap text-ink-3 text-xs"
        >
          <TickBox
            name={`Forced update: ${versionName(row)}`}
            checked={row.force_update}
            disabled={busyIds.includes(row.id) || !row.published}
            onChange={(wanted) => setVersionForced(row, wanted)}
          />
          {!row.published && 'Publish it first'}
        </span>
      ),
    },
    { head: 'Notes', className: 'min-w-48', cell: (row) => (row.notes || row.download_url) && <Notes {...row} /> },
    {
      head: 'Last changed',
      className: 'figures w-48 whitespace-nowrap',
      cell: (row) => (
        <>
          {formatDateTime(row.updated_at)}
          <p className="text-ink-3 text-xs">{row.updated_by_email}</p>
        </>
      ),
    },
    {
      head: 'Actions',
      isHeadHidden: true,
      className: 'w-20',
      // The label names the version because each row has a button that reads "Remove", and a
      // screen reader user could not tell them apart.
      cell: (row) => (
        <SecondaryButton
          size="sm"
          className="tap text-danger!"
          aria-label={`Remove ${versionName(row)}`}
          disabled={busyIds.includes(row.id)}
          onClick={() => remove(row)}
        >
          Remove
        </SecondaryButton>
      ),
    },
  ];

  const versions = list.value;
  return (
    <AdminShell {...CONSOLE_PAGES.appVersions.heading}>
      <div
        role="note"
        aria-label="Before forcing an update"
        className="flex gap-2.5 rounded-md bg-warning-soft px-3 py-2.5"
      >
        <AlertTriangleIcon size={16} className="mt-0.5 shrink-0 text-warning" />
        <p>
          <strong className="font-semibold">Before forcing an update: </strong>
          Do not force an iOS version until App Review has approved it and it is live in the App Store. Forcing a
          version people cannot download yet locks everyone on an older version out of the app.
        </p>
      </div>
      <AddVersionForm getToken={getToken} onAdded={list.reload} />
      <FormError>{error}</FormError>
      {list.error ? (
        <LoadFailure onRetry={list.reload}>Could not load the versions: {list.error}</LoadFailure>
      ) : versions ? (
        PLATFORM_OPTIONS.map(({ value, label }) => {
          // Each platform gets its section even without rows, so an empty one says so instead of
          // missing from the page.
          const rows = versions.filter(({ platform }) => platform === value);
          return (
            <section key={value} className="grid gap-2">
              <h2 className="font-semibold text-base">{label}</h2>
              {rows.length > 0 ? (
                <Table label={`${label} versions`} columns={columns} rows={rows} />
              ) : (
                <p className="text-ink-2">No {label} versions listed yet.</p>
              )}
            </section>
          );
        })
      ) : (
        <LoadingState label="Loading…" />
      )}
    </AdminShell>
  );
}

/**
 * A link that `isSafeLink` turns down keeps its text but gets no `href`, so the admin can read it
 * and not follow it.
 */
const Notes = ({ notes, download_url: link }: AppVersion) => (
  <>
    <p className="[overflow-wrap:anywhere]">{notes}</p>
    {link && (
      <a
        href={isSafeLink(link) ? link : undefined}
        title={link}
        target="_blank"
        rel="noreferrer"
        className="block w-0 min-w-full truncate text-accent-ink text-xs hover:underline"
      >
        {link}
      </a>
    )}
  </>
);
