/*
 * Turns the text of a chat message into the records that it links to. The body is parsed into
 * blocks, the link addresses are gathered from their inline nodes, and each address is read into a
 * record or dropped. The key of type and id then removes repeats before the list is cut to its
 * limit.
 */
import { SITE_HOST, SITE_STAGING_HOST, SITE_WWW_HOST } from '../../lib/build-settings';
import { readUrl } from '../../lib/untrusted/safe-link';
import { liveNumberOrNull } from '../../state/ids';
import { parseChatBlocks } from '../markup/parse-blocks';
import type { ChatInlineNode } from '../markup/parse-inline';

/** The query names of records. Where a link has several, the earlier one counts. */
const LINKED_TYPES = ['invoice', 'bill', 'expense', 'company', 'work'] as const;
const MOST_CARDS = 3;
const OWN_SITE_HOSTS = [SITE_HOST, SITE_WWW_HOST, SITE_STAGING_HOST];

export type RecordLink = { type: (typeof LINKED_TYPES)[number]; id: number; path: string };

export const recordKey = ({ type, id }: RecordLink) => `${type}:${id}`;

const parseDigits = (text: string) => (/^\d+$/.test(text) ? Number(text) : null);

function addressesIn(nodes: ChatInlineNode[]): string[] {
  return nodes.flatMap((node) => {
    const inside = 'children' in node && node.children ? addressesIn(node.children) : [];
    return node.kind === 'link' ? [node.href, ...inside] : inside;
  });
}

function readLink(address: string): RecordLink | undefined {
  const url = readUrl(address);
  if (!url) return;
  const { host, pathname, search, searchParams } = url;
  // `host` includes the port, so another port on a listed name does not match.
  if (![window.location.host, ...OWN_SITE_HOSTS].includes(host) || !pathname.startsWith('/app')) return;
  for (const type of LINKED_TYPES) {
    // Null and 0 are both falsy, so the loop goes on to the next type.
    const id = (type === 'expense' ? parseDigits : liveNumberOrNull)(searchParams.get(type) ?? '');
    if (id) return { type, id, path: pathname + search };
  }
}

/** The first records of this workspace that a message links to, each once. */
export function recordLinksOf(body: string): RecordLink[] {
  if (!body.includes('://')) return [];
  const nodes = parseChatBlocks(body).flatMap((block) => {
    if (block.kind === 'code') return [];
    return (block.kind === 'list' ? block.items : block.lines).flat();
  });
  const links = new Map<string, RecordLink>();
  for (const link of addressesIn(nodes).map(readLink)) {
    // The first link to a record wins, and with it its path: two addresses for invoice 5 give one
    // entry.
    if (link && !links.has(recordKey(link))) links.set(recordKey(link), link);
  }
  return [...links.values()].slice(0, MOST_CARDS);
}
