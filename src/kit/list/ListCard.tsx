import type { ReactNode } from 'react';
import { joinParts } from '../../lib/formats/names';
import { IconButton } from '../Button';
import { Trash2Icon } from '../icons';

export type ListCardProps = {
  title: ReactNode;
  /** The parts of the small line below the title. Empty parts are left out. */
  meta?: readonly (string | false | null | undefined)[];
  amount?: ReactNode;
  status?: ReactNode;
  select?: ReactNode;
  onClick?: () => void;
  actions?: ReactNode;
  /** Buttons with words, which would leave the title no room beside it. They get a line of their own. */
  actionsBelow?: ReactNode;
};

/** A list row for narrow screens. */
export function ListCard({ title, meta = [], amount, status, select, onClick, actions, actionsBelow }: ListCardProps) {
  const line = joinMeta(meta);
  const Main = onClick ? 'button' : 'div';
  return (
    <div className="flex flex-wrap items-stretch">
      {select && <div className="flex h-11.5 items-center pl-4">{select}</div>}
      <Main
        type={onClick && 'button'}
        onClick={onClick}
        className={`-outline-offset-2 block min-w-0 flex-1 px-4 py-3 text-left ${onClick ? 'active:bg-hover' : ''}`}
      >
        <span className="flex flex-wrap items-center justify-end gap-x-2 gap-y-0.5">
          <span className="min-w-0 grow basis-16 truncate font-medium text-base text-ink">{title}</span>
          {amount && <span className="figures shrink-0 font-medium text-base text-ink">{amount}</span>}
          {status}
        </span>
        {line && (
          <span title={line} className="figures mt-0.5 line-clamp-2 text-ink-3 text-xs">
            {keepDatesWhole(line)}
          </span>
        )}
      </Main>
      {actions && <div className="flex flex-col items-end gap-1 py-3 pr-4">{actions}</div>}
      {actionsBelow && <div className="-mt-1.5 flex basis-full justify-end gap-2 px-4 pb-2.5">{actionsBelow}</div>}
    </div>
  );
}

/** Deletes the named row. It fits beside an amount and a status, where a button with words would cut the title short. */
export const DeleteIcon = ({ name, onClick }: { name: string; onClick: () => void }) => (
  <IconButton name={`Delete ${name}`} onClick={onClick} className="-my-1 -mr-1.5 -ml-3 size-7">
    <Trash2Icon size={14} />
  </IconButton>
);

/** A line would otherwise break after a hyphen of a date such as 2031-03-03. */
const keepDatesWhole = (line: string) =>
  line.split(/(\d{4}-\d\d-\d\d)/).map((piece, at) =>
    at % 2 === 0 ? (
      piece
    ) : (
      <span key={at} className="whitespace-nowrap">
        {piece}
      </span>
    ),
  );

const NO_BREAK = '\u00a0';

/** Joins the parts so that no line starts with a separator or breaks inside a short part such as a date or name. */
function joinMeta(pieces: NonNullable<ListCardProps['meta']>) {
  const whole = (piece: string) => (piece.length <= 24 ? piece.replaceAll(' ', NO_BREAK) : piece);
  return joinParts(
    pieces.map((piece) => piece && whole(piece)),
    `${NO_BREAK}· `,
  );
}
