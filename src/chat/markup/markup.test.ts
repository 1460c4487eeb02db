import { expect, test } from 'vitest';
import { type EditorMark, type EditorNode, markupToEditorDoc } from './editor-doc';
import { parseChatBlocks } from './parse-blocks';
import { type ChatInlineNode, parseChatInline } from './parse-inline';
import { docToChatMarkup } from './serialize';

function sketch(nodes: ChatInlineNode[]): string {
  const one = (node: ChatInlineNode) => {
    if (node.kind === 'text') return node.text;
    if (node.kind === 'code') return `code‹${node.text}›`;
    if (node.kind === 'link') return `link‹${node.href}${node.children ? ` ${sketch(node.children)}` : ''}›`;
    return `${node.kind === 'color' ? node.color : node.kind}‹${sketch(node.children)}›`;
  };
  return nodes.map(one).join('');
}

test.each([
  ['2 * 3 * 4', '2 * 3 * 4'],
  ['~$500, with hosting ~$600, or ~$700 ~', '~$500, with hosting ~$600, or ~$700 ~'],
  ['~5 hours (~$500), ~€6–~€7, was ~$9~', '~5 hours (~$500), ~€6–~€7, was strike‹$9›'],
  ['~¥500 (~¥600 with print)', '~¥500 (~¥600 with print)'],
  ['~$500~$450 ~20%~¥9 ~Café~₹5', 'strike‹$500›$450 strike‹20%›¥9 strike‹Café›₹5'],
  ['a ** b ** c ++ d ++ e _ f _ ** g**', 'a ** b ** c ++ d ++ e _ f _ ** g**'],
  ['snake_case_name a _b_ c', 'snake_case_name a italic‹b› c'],
  ['**_x_** a**b**c ++u++', 'bold‹italic‹x›› abold‹b›c underline‹u›'],
  ['**a*b**', '**a*b**'],
  ['{pink}x{/} {Red}x{/} {red}**x**{/}', '{pink}x{/} {Red}x{/} red‹bold‹x››'],
  ['~a~b (~a~)', '~a~b (strike‹a›)'],
  [
    'https://a.co/x. <http://ab> HTTPS://a.co http://a',
    'link‹https://a.co/x›. <link‹http://ab›> HTTPS://a.co http://a',
  ],
  ['`**a**`b`', 'code‹**a**›b`'],
  ['[x] [a [**b**](https://a.co)', '[x] link‹https://a.co a [bold‹b››'],
  ['[[_a_] [](http://ab) [x](javascript:y)', '[[italic‹a›] [](link‹http://ab›) [x](javascript:y)'],
])('reads the line %s', (line, expected) => expect(sketch(parseChatInline(line))).toBe(expected));

test.each([
  [' \n\n', []],
  ['```sql\nx\n```\na', ['code:sql\nx', 'paragraph:a']],
  ['```x```\n```\n a\nb```  ', ['code:x', 'code: a\nb']],
  ['```\n> a\n\nb', ['code:> a\n\nb']],
  ['``` ```', ['code:']],
  ['>x\n>\n > y', ['quote:x|', 'paragraph: > y']],
  ['>50 people\n>.5\n>=3\n>¥9\n> 50\n>a', ['paragraph:>50 people|>.5|>=3|>¥9', 'quote:50|a']],
  ['- \n  * a\n• b\n1) c\n2. d\n-', ['bullets:|a|b', 'list from 1:c|d', 'paragraph:-']],
  ['2. yes\n 5) no\n6. maybe\n6. or', ['list from 2:yes', 'list from 5:no|maybe', 'list from 6:or']],
  ['999. a\n2026. b', ['list from 999:a', 'paragraph:2026. b']],
  ['a\nb\n\nc', ['paragraph:a|b', 'paragraph:c']],
])('reads the body %j', (body, expected) => {
  const blocks = parseChatBlocks(body).map((block) => {
    if (block.kind === 'code') return `code:${block.text}`;
    if (block.kind === 'list')
      return `${block.ordered ? `list from ${block.start}` : 'bullets'}:${block.items.map(sketch).join('|')}`;
    return `${block.kind}:${block.lines.map(sketch).join('|')}`;
  });
  expect(blocks).toEqual(expected);
});

const node = (type: string, ...content: EditorNode[]) => ({ type, content });
const run = (text: string, ...marks: (string | EditorMark)[]) => ({
  type: 'text',
  text,
  marks: marks.map((mark) => (typeof mark === 'string' ? { type: mark } : mark)),
});
const p = (...runs: EditorNode[]) => node('paragraph', ...runs);
const item = (text: string, ...inner: EditorNode[]) => node('listItem', p(run(text)), ...inner);
const link = (href: string) => ({ type: 'link', attrs: { href } });
const color = (name: string) => ({ type: 'chatColor', attrs: { color: name } });

test.each<[string, EditorNode[]]>([
  ['**x** y', [p(run('x ', 'bold'), run('y'))]],
  ['**a _b_**', [p(run('a', 'bold'), run(' b', 'italic', 'bold'))]],
  ['**a b**', [p(run('a', 'bold'), run(' ', 'code'), run('b', 'bold'))]],
  ['**a**\n**b**', [p(run('a', 'bold'), node('hardBreak'), run('b', 'bold'))]],
  ['[a](http://a.co)[b](http://b.co)', [p(run('a', link('http://a.co')), run('b', link('http://b.co')))]],
  ['http://a.co b', [p(run('http://a.co ', link('http://a.co')), run('b', link('ftp://b.co')))]],
  ['[Plan](http://a.co/b_%28c%29)', [p(run('Plan', link('http://a.co/b_(c)')))]],
  ['http://a.co/b_%28c%29', [p(run('http://a.co/b_(c)', link('http://a.co/b_(c)')))]],
  [
    '(at http://a.co/b_%28c%29.) (see http://a.co/b) http://a.co(new)',
    [p(run('(at http://a.co/b_(c).) (see http://a.co/b) http://a.co(new)'))],
  ],
  ['`http://a.co/b_(c)`', [p(run('http://a.co/b_(c)', 'code'))]],
  ['```\nhttp://a.co/b_(c)\n```', [p(run('```')), p(run('http://a.co/b_(c)')), p(run('```'))]],
  ['{red}**a**{/}b', [p(run('a', 'bold', color('red')), run('b', color('pink')))]],
  ['a\n\nb', [p(), p(run('a')), p(), p(run('b')), p()]],
  ['> a\n> \n> b', [node('blockquote', p(run('a')), p(), p(run('b')))]],
  ['1. a\n- x\n2. b', [node('orderedList', item('a', node('bulletList', item('x'))), item('b'))]],
  ['28. a\n- c\n29. b', [{ ...node('orderedList', item('a', p(run('c'))), item('b')), attrs: { start: 28 } }]],
  ['- a\n- quoted', [node('bulletList', item('a', node('blockquote', p(run('quoted')))))]],
])('writes %j', (markup, blocks) => expect(docToChatMarkup(node('doc', ...blocks))).toBe(markup));

test.each([
  ['[{red}**a `b`**{/}](https://a.co) ++c++ ~d~ https://b.co', null],
  ['*a* *_b_*\n\n• c\n7) d\n>e\n```f```', '_a b_\n- c\n7. d\n> e\n```\nf\n```'],
  ['2. yes\n5. no\n6. maybe\n0. x', null],
  ['>50 people\n> 50 people\n> >50', null],
  ['http://a.co/b_%28c%29 [x](http://a.co/%28c%29)', null],
  ['[http://a.co/b…](http://a.co/bcd)', null],
  ['http://a.co/b_(c)', 'http://a.co/b_%28c%29'],
  ['', null],
])('%j comes back from the editor', (body, changed) =>
  expect(docToChatMarkup(markupToEditorDoc(body))).toBe(changed ?? body),
);

// At this length a quadratic search takes minutes, far beyond the time that a test is given.
test.each(['[', '[a](http://', '{red}', ' ', '1', '** ', 'http://.', ' _a', '>\n'])(
  'a flood of %j is read',
  (piece) => {
    const body = `${piece.repeat(400_000 / piece.length)}](http://${'x'.repeat(100_000)}`;
    expect(docToChatMarkup(markupToEditorDoc(body)).endsWith('xxx')).toBe(true);
  },
);
