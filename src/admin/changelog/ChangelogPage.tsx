import { useAuth } from '../../auth/AuthProvider';
import { buttonClass } from '../../kit/Button';
import { LoadFailure } from '../../kit/LoadFailure';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import { LoadingState } from '../../kit/states';
import { type Load, useLoad } from '../../kit/use-load';
import { BRAND_NAME } from '../../lib/build-settings';
import { withStop } from '../../lib/formats/full-stop';
import { ADMIN } from '../../site-frame/admin-addresses';
import { BrandLink } from '../../site-frame/BrandLink';
import { Link } from '../../site-frame/Link';
import { PlovrinFooter } from '../../site-frame/PlovrinFooter';
import { type Column, Table } from '../Table';
import { ChangelogDayEditor } from './ChangelogDayEditor';
import { type ChangelogDay, fetchChangelog } from './changelog-api';
import { formatChangelogDay } from './changelog-text';

const COLUMNS: Column<ChangelogDay>[] = [
  {
    head: 'Date',
    className: 'figures w-36 whitespace-nowrap py-3 align-top font-medium text-ink',
    cell: ({ day }) => <time dateTime={day}>{formatChangelogDay(day)}</time>,
  },
  {
    head: 'What shipped',
    className: 'py-3 align-top',
    cell: ({ items }) => (
      <ul className="list-disc space-y-1 pl-4">
        {items.map((item, line) => (
          <li key={line}>{item}</li>
        ))}
      </ul>
    ),
  },
];
const HEADER_LINK = buttonClass('ghost', 'md', 'max-sm:hidden');

function Days({ list: { value: days, error, reload } }: { list: Load<ChangelogDay[]> }) {
  if (error) return <LoadFailure onRetry={reload}>Could not load the changelog: {withStop(error)}</LoadFailure>;
  if (!days) return <LoadingState label="Loading…" />;
  if (days.length === 0) return <p className="text-ink-2">Nothing here yet.</p>;
  return <Table label="Changelog" columns={COLUMNS} rows={days.map((day) => ({ ...day, id: day.day }))} />;
}

export function ChangelogPage() {
  const { me, getToken } = useAuth();
  const list = useLoad(fetchChangelog, []);
  const isAdministrator = me?.platform_admin === true && getToken !== null;
  return (
    <div className="bg-panel text-ink text-sm">
      <ConfirmHost />
      <header className="sticky top-0 z-header border-line border-b bg-panel">
        <div className="mx-auto flex h-14 max-w-4xl items-center gap-2 px-4 sm:px-6">
          <div className="mr-auto flex">
            <BrandLink />
          </div>
          <Link to="/" className={HEADER_LINK}>
            Home
          </Link>
          {isAdministrator && (
            <Link to={ADMIN.home} className={HEADER_LINK}>
              Admin
            </Link>
          )}
          <Link to="/app" className={buttonClass('primary')}>
            Open app
          </Link>
        </div>
      </header>
      <main className="mx-auto flex min-h-dvh max-w-4xl flex-col gap-6 px-4 py-12 sm:px-6">
        <div>
          <h1 className="font-semibold text-3xl">Changelog</h1>
          <p className="mt-2 text-base text-ink-2">What shipped in {BRAND_NAME}, day by day.</p>
        </div>
        {isAdministrator && (
          <ChangelogDayEditor days={list.error ? undefined : list.value} getToken={getToken} onChanged={list.reload} />
        )}
        <Days list={list} />
      </main>
      <PlovrinFooter productLinksAbsolute />
    </div>
  );
}
