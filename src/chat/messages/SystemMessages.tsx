import { isSafeLink } from '../../lib/untrusted/safe-link';
import { recordPathOf } from '../chat-rules';
import type { ChatMessage } from '../chat-types';
import { RecordAnchor } from './RecordAnchor';

export const CARD = 'mt-1.5 block max-w-sm rounded-lg border border-line bg-panel px-3 py-2 text-sm shadow-card';
export const LINKED_CARD = 'transition-colors hover:border-field';

type SystemMessageProps = { message: ChatMessage; fallbackPath: string | null; organizationId: number | null };

function systemMessagePath({ message, fallbackPath, organizationId }: SystemMessageProps) {
  const { thread_record_type: type, thread_record_id: id } = message;
  if (type && id) return recordPathOf(type, id, organizationId);
  return fallbackPath && isSafeLink(fallbackPath) ? fallbackPath : null;
}

/** The card that the server posts about a record: a title and lines of plain text. */
export function RecordCardMessage(props: SystemMessageProps) {
  const [title, ...lines] = props.message.body.split('\n');
  const path = systemMessagePath(props);
  const text = (
    <>
      <span className="block font-semibold">{title}</span>
      <span className="block whitespace-pre-wrap text-ink-2 text-xs">{lines.join('\n')}</span>
    </>
  );
  if (!path) return <div className={CARD}>{text}</div>;
  return (
    <div className={`relative ${CARD} ${LINKED_CARD}`}>
      {text}
      <span className="mt-1 block font-medium text-accent-ink text-xs">Open in Plovrin</span>
      {/* The link lies over the card: around it, the link's name would hide the lines from a screen reader. */}
      <RecordAnchor href={path} className="absolute inset-0 rounded-lg">
        <span className="sr-only">Open {title}</span>
      </RecordAnchor>
    </div>
  );
}

/** A line that the server posts about what happened to a record. */
export function ActivityMessage(props: SystemMessageProps) {
  const path = systemMessagePath(props);
  return (
    <p className="whitespace-pre-wrap text-ink-2 text-sm">
      {props.message.body}{' '}
      {path && (
        <RecordAnchor href={path} className="whitespace-nowrap font-medium text-accent-ink hover:underline">
          Open in Plovrin
        </RecordAnchor>
      )}
    </p>
  );
}
