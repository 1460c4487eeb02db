import type { ReactNode } from 'react';
import { FileTextIcon } from '../kit/icons';

/** The frame around `FileRow`s. `label` is the list's accessible name. */
export const FileRows = ({ label, children }: { label: string; children: ReactNode }) => (
  <ul aria-label={label} className="divide-y divide-line rounded-lg border border-line bg-panel">
    {children}
  </ul>
);

type FileRowProps = {
  name: string;
  /** The size as a text. */
  size?: string;
  /** A line under the name. */
  detail?: ReactNode;
  /** Stands beside the name, such as `SensitiveBadge`. */
  badge?: ReactNode;
  /** With `onOpen`, the name is a button. */
  onOpen?: () => void;
  /** The row's actions. */
  children?: ReactNode;
};

const NAME = 'min-w-0 text-left font-medium [overflow-wrap:anywhere]';

/** One chosen or stored file in a list. */
export const FileRow = ({ name, size, detail, badge, onOpen, children }: FileRowProps) => (
  <li className="flex min-h-11 items-center gap-3 px-3 py-2">
    <FileTextIcon size={16} className="shrink-0 text-ink-3" />
    <div className="min-w-0 flex-1">
      <div className="flex flex-wrap items-center gap-x-2">
        {onOpen ? (
          <button type="button" onClick={onOpen} className={`${NAME} hover:underline`}>
            {name}
          </button>
        ) : (
          <span className={NAME}>{name}</span>
        )}
        {badge}
      </div>
      {detail && <div className="text-ink-2 text-xs">{detail}</div>}
    </div>
    {size && <span className="figures shrink-0 text-ink-2 text-xs">{size}</span>}
    {children}
  </li>
);
