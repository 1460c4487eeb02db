/*
 * Renders the activity items of a record as a list in the order given. The list holds the id of
 * the open item and passes each row its state and a toggle, so rows keep none themselves. A row
 * asks `readSentEmail` whether its item is an e-mail, and only then offers a button that reveals
 * the details.
 */
import { useId, useState } from 'react';
import { joinParts } from '../../lib/formats/names';
import { useTimeAgo } from '../../lib/formats/now';
import { actorVia, type DetailActivityItem, readSentEmail, type SentEmail } from './activity';

/** The history of a record. Sent e-mails expand in place, one at a time. */
export function DetailActivityList({ items }: { items: DetailActivityItem[] }) {
  // The id of the expanded item, or null. Storing a single id is what closes one row when another
  // opens: with "a" open, a click on "b" replaces it, and a second click on "b" sets null.
  const [openId, setOpenId] = useState<string | null>(null);
  if (items.length === 0) return <p className="text-ink-3">No activity yet.</p>;
  return (
    <ul className="space-y-4">
      {items.map((item) => (
        <ActivityRow
          key={item.id}
          item={item}
          isOpen={item.id === openId}
          onToggle={() => setOpenId(item.id === openId ? null : item.id)}
        />
      ))}
    </ul>
  );
}

type ActivityRowProps = { item: DetailActivityItem; isOpen: boolean; onToggle: () => void };

/**
 * An item that yields no e-mail is shown as plain label and detail, without a button.
 */
function ActivityRow({ item, isOpen, onToggle }: ActivityRowProps) {
  // Links the button to its details through `aria-controls`, which is set only while they are
  // open, because a closed row doesn't render the element.
  const emailId = useId();
  const timeAgo = useTimeAgo();
  const email = readSentEmail(item);
  // An item without a time contributes no age, and the line is left out if nothing remains to
  // join.
  const origin = joinParts([item.workName, actorVia(item.actor, item.via), item.at && timeAgo(item.at)]);
  return (
    <li className="group relative pl-5 before:absolute before:top-1.5 before:left-0 before:size-[9px] before:rounded-full before:bg-edge first:before:bg-accent after:absolute after:top-[19px] after:-bottom-[18px] after:left-1 after:border-line after:border-l last:after:hidden">
      {email ? (
        <>
          <button
            type="button"
            aria-expanded={isOpen}
            aria-controls={isOpen ? emailId : undefined}
            onClick={onToggle}
            className="flex w-full items-baseline gap-2 text-left font-medium text-ink hover:underline"
          >
            <span className="min-w-0 [overflow-wrap:anywhere]">{item.label}</span>
            <span className="font-normal text-accent-ink text-xs">{isOpen ? 'Hide' : 'Details'}</span>
          </button>
          {isOpen && <EmailDetails id={emailId} email={email} />}
        </>
      ) : (
        <>
          <p className="font-medium text-ink [overflow-wrap:anywhere]">{item.label}</p>
          {item.detail && (
            <p className="mt-0.5 whitespace-pre-wrap text-ink-2 [overflow-wrap:anywhere]">{item.detail}</p>
          )}
        </>
      )}
      {origin && <p className="figures mt-0.5 text-ink-3 text-xs">{origin}</p>}
    </li>
  );
}

function EmailDetails({ id, email }: { id: string; email: SentEmail }) {
  const lines = [
    ['Subject', email.subject],
    ['To', email.to.join(', ')],
    ['Cc', email.cc.join(', ')],
    ['Status', email.status],
  ].filter(([, value]) => value);
  return (
    <div id={id} className="mt-2 mb-1 rounded-md bg-sunken px-3 py-2.5 text-xs [overflow-wrap:anywhere]">
      <dl className="grid grid-cols-[auto_minmax(0,1fr)] gap-x-3 gap-y-1">
        {lines.map(([name, value]) => (
          <div key={name} className="contents">
            <dt className="text-ink-3">{name}</dt>
            <dd className="text-ink">{value}</dd>
          </div>
        ))}
      </dl>
      {email.message && (
        <p className="mt-2.5 whitespace-pre-wrap border-line border-t pt-2.5 text-ink-2">{email.message}</p>
      )}
    </div>
  );
}
