import { useState } from 'react';
import { formatDateTime } from '../../lib/formats/dates';
import { joinParts } from '../../lib/formats/names';
import type { ExpenseActivityItem } from '../expense-report';

/** A report's activity. An e-mail or a reply opens to its text, one at a time. */
export function ExpenseActivityList({ items }: { items: ExpenseActivityItem[] }) {
  const [openKey, setOpenKey] = useState<string | null>(null);
  if (items.length === 0) return <p className="text-ink-3">No activity yet.</p>;
  return (
    <ul className="-my-2 divide-y divide-line [overflow-wrap:anywhere]">
      {items.map((item, at) => {
        const key = `${item.kind} ${item.at} ${at}`;
        const isOpen = key === openKey;
        const isReply = item.kind === 'reply';
        const line = (
          <span className="min-w-0 flex-1">
            {item.summary}
            <span className="text-ink-3"> · {joinParts([item.actor_name, formatDateTime(item.at)])}</span>
          </span>
        );
        return (
          <li key={key} className="py-2">
            {item.kind === 'email_sent' || isReply ? (
              <button
                type="button"
                aria-expanded={isOpen}
                onClick={() => setOpenKey(isOpen ? null : key)}
                className="flex w-full items-baseline gap-3 text-left"
              >
                {line}
                <span className="shrink-0 font-medium text-accent-ink text-xs">{isOpen ? 'Hide' : 'Details'}</span>
              </button>
            ) : (
              line
            )}
            {isOpen &&
              item.detail &&
              (isReply ? <MailDetail message={item.detail.message} /> : <MailDetail {...item.detail} />)}
          </li>
        );
      })}
    </ul>
  );
}

function MailDetail({ subject, to, cc, status, message }: NonNullable<ExpenseActivityItem['detail']>) {
  const facts = Object.entries({ Subject: subject, To: to?.join(', '), Cc: cc?.join(', '), Status: status }).filter(
    ([, value]) => value,
  );
  return (
    <div className="mt-2 divide-y divide-line rounded-md bg-sunken px-3 text-xs">
      {facts.length > 0 && (
        <dl className="space-y-1 py-2">
          {facts.map(([name, value]) => (
            <div key={name} className="flex gap-2">
              <dt className="w-12 shrink-0 text-ink-3">{name}</dt>
              <dd className="min-w-0">{value}</dd>
            </div>
          ))}
        </dl>
      )}
      {message && <p className="whitespace-pre-wrap py-2">{message}</p>}
    </div>
  );
}
