// biome-ignore-all lint/suspicious/noArrayIndexKey: a text's blocks, items and cells are fixed and have no other identity
import { Link } from '../../site-frame/Link';
import type { ContentBlock } from './blog-post';

/** The running text of an article or a legal document. */
export const Blocks = ({ blocks }: { blocks: ContentBlock[] }) => (
  <div className="flex flex-col gap-4 text-ink-2 text-lg/7">
    {blocks.map((block, at) => (
      <Block key={at} block={block} />
    ))}
  </div>
);

/**
 * Each type of `ContentBlock` has its case and there is no default, so a new type needs a case
 * here before it can show.
 */
function Block({ block }: { block: ContentBlock }) {
  switch (block.type) {
    case 'paragraph':
      return <p>{block.text}</p>;
    case 'heading':
      // Headings start at level 2 because `PostLayout` gives the post's title the `h1`. The only
      // other level is 3, which falls through to the next line.
      if (block.level === 2) return <h2 className="mt-8 font-semibold text-2xl text-ink">{block.text}</h2>;
      return <h3 className="mt-2 font-semibold text-ink">{block.text}</h3>;
    case 'list': {
      // The name needs its capital: JSX would take a lowercase `list` for an HTML tag. A list
      // without `ordered` gets bullets.
      const List = block.ordered ? 'ol' : 'ul';
      return (
        <List className={`space-y-1.5 pl-5 marker:text-ink-3 ${block.ordered ? 'list-decimal' : 'list-disc'}`}>
          {block.items.map((item, at) => (
            <li key={at}>{item}</li>
          ))}
        </List>
      );
    }
    case 'table':
      return <Table headers={block.headers} rows={block.rows} />;
    // The address is the key here, so one block must not list the same `href` twice, while labels
    // may repeat.
    case 'links':
      return (
        <ul className="space-y-1.5">
          {block.items.map(({ label, href }) => (
            <li key={href}>
              <Link to={href} className="rounded-sm font-medium text-accent-ink underline underline-offset-4">
                {label}
              </Link>
            </li>
          ))}
        </ul>
      );
  }
}

/**
 * Header texts serve as keys and must differ within a table; rows and cells go by position and may
 * repeat. The label makes the focusable box a named region: the headers "Plan" and "Price" give
 * "Table: Plan, Price".
 */
const Table = ({ headers, rows }: { headers: string[]; rows: string[][] }) => (
  <section
    aria-label={`Table: ${headers.join(', ')}`}
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard can only scroll a box that takes the focus
    tabIndex={0}
    className="relative overflow-x-auto rounded-lg border border-line"
  >
    <table className="w-full text-left max-sm:text-sm sm:text-base">
      <thead>
        <tr>
          {headers.map((header) => (
            <th key={header} scope="col" className="caps px-1.5 py-3 align-top text-ink-3 sm:px-4">
              {header}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((cells, row) => (
          <tr key={row} className="border-line border-t">
            {cells.map((cell, column) => (
              <td key={column} className="px-1.5 py-2.5 align-top first:font-medium first:text-ink sm:px-4">
                {cell}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  </section>
);
