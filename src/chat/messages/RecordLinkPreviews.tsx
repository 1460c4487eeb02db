import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { RecordAnchor } from './RecordAnchor';
import { type RecordLink, recordKey, recordLinksOf } from './record-links';
import { CARD, LINKED_CARD } from './SystemMessages';

/** The cards need the clients of five other areas, which a conversation without such links does not load. */
const loadCard = async (link: RecordLink, getToken: TokenGetter) =>
  (await import('./record-cards')).recordCard(link, getToken);

function RecordLinkCard({ link, getToken }: { link: RecordLink; getToken: TokenGetter }) {
  const { value: card } = useLoad(() => loadCard(link, getToken), [link.type, link.id]);
  if (!card) return null;
  return (
    <RecordAnchor href={link.path} className={`${CARD} ${LINKED_CARD}`}>
      <span className="caps block text-ink-3">{card.kind}</span>
      <span className="block font-semibold">{card.title}</span>
      {(card.detail || card.status) && (
        <span className="mt-0.5 flex flex-wrap items-center gap-x-2 gap-y-1 text-ink-2 text-xs">
          {card.detail}
          {card.status && <span className="rounded-sm bg-press px-1.5 py-0.5 font-medium text-2xs">{card.status}</span>}
        </span>
      )}
    </RecordAnchor>
  );
}

/** Cards for the records of this workspace that a message links to. */
export const RecordLinkPreviews = ({ body, getToken }: { body: string; getToken: TokenGetter }) =>
  recordLinksOf(body).map((link) => <RecordLinkCard key={recordKey(link)} link={link} getToken={getToken} />);
