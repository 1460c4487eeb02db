// biome-ignore-all lint/suspicious/noArrayIndexKey: the pieces of a text hold no state and are known only by their place.
import '../markup/chat-text.css';
import { Fragment } from 'react';
import { type ChatBlock, parseChatBlocks } from '../markup/parse-blocks';
import type { ChatInlineNode } from '../markup/parse-inline';
import { mentionParts } from '../mentions';

/** `names` are those of the people whom the message mentions. */
type Names = { names: string[]; selfName?: string };

const MENTION_LOOKS = { you: 'bg-warning/20 text-ink', other: 'bg-accent-soft text-accent-ink' };
const MARK_TAGS = { bold: 'strong', italic: 'em', underline: 'u', strike: 's' } as const;

function MentionText({ text, names, selfName = '' }: Names & { text: string }) {
  if (!text.includes('@')) return text;
  return mentionParts(text, names, selfName).map(({ text, mention }, at) =>
    mention ? (
      <span key={at} className={`rounded-sm px-0.5 font-semibold ${MENTION_LOOKS[mention]}`}>
        {text}
      </span>
    ) : (
      text
    ),
  );
}

function RichInlineNodes({ nodes, ...names }: Names & { nodes: ChatInlineNode[] }) {
  return nodes.map((node, at) => {
    if (node.kind === 'text') return <MentionText key={at} text={node.text} {...names} />;
    if (node.kind === 'code') return <code key={at}>{node.text}</code>;
    const inner = node.children && <RichInlineNodes nodes={node.children} {...names} />;
    if (node.kind === 'link') {
      return (
        <a key={at} href={node.href} title={inner && node.href} target="_blank" rel="noopener noreferrer">
          {inner ?? node.href}
        </a>
      );
    }
    if (node.kind === 'color') {
      return (
        <span key={at} data-color={node.color} className={`chat-color-${node.color}`}>
          {inner}
        </span>
      );
    }
    const Tag = MARK_TAGS[node.kind];
    return <Tag key={at}>{inner}</Tag>;
  });
}

const RichLines = ({ lines, ...names }: Names & { lines: ChatInlineNode[][] }) =>
  lines.map((nodes, at) => (
    <Fragment key={at}>
      {at > 0 && <br />}
      <RichInlineNodes nodes={nodes} {...names} />
    </Fragment>
  ));

function Block({ block, ...names }: Names & { block: ChatBlock }) {
  if (block.kind === 'code') return <pre>{block.text}</pre>;
  if (block.kind === 'list') {
    const items = block.items.map((nodes, at) => (
      <li key={at}>
        <RichInlineNodes nodes={nodes} {...names} />
      </li>
    ));
    if (!block.ordered) return <ul dir="auto">{items}</ul>;
    return (
      <ol dir="auto" start={block.start}>
        {items}
      </ol>
    );
  }
  const Tag = block.kind === 'quote' ? 'blockquote' : 'p';
  return (
    <Tag dir="auto">
      <RichLines lines={block.lines} {...names} />
    </Tag>
  );
}

/** Draws chat markup. Every piece is inserted as text, so nothing in a body is ever read as HTML. */
export const MessageBody = ({ body, ...names }: Names & { body: string }) => (
  <div className="chat-text [&>p+p]:mt-2">
    {parseChatBlocks(body).map((block, at) => (
      <Block key={at} block={block} {...names} />
    ))}
  </div>
);
