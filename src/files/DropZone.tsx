import { type ReactNode, useRef } from 'react';
import { UploadCloudIcon } from '../kit/icons';
import type { Dropped } from '../lib/device/dropped-files';
import { useFileDrop } from '../lib/device/use-file-drop';

type DropAreaProps = {
  title: ReactNode;
  /** The line under the title, such as the accepted types. */
  hint?: ReactNode;
  /** Less height, for a zone under a list of files. */
  compact?: boolean;
  /** The buttons for people who don't drag: one `FileButton` or more. */
  children?: ReactNode;
};

/** The look of a drop zone, for a screen that takes drops anywhere on the page. */
export const DropArea = ({ title, hint, compact, isOver, children }: DropAreaProps & { isOver: boolean }) => (
  <div
    className={`flex flex-col items-center rounded-lg border border-dashed px-4 text-center transition-colors ${compact ? 'py-5' : 'py-9'} ${
      isOver ? 'border-accent bg-accent-soft' : 'border-field bg-panel'
    }`}
  >
    <UploadCloudIcon size={22} className={isOver ? 'text-accent-ink' : 'text-ink-3'} />
    <p className="mt-2 font-semibold text-base">{title}</p>
    {hint && <p className="mt-0.5 text-ink-2 text-xs">{hint}</p>}
    {children && <div className="mt-3 flex flex-wrap justify-center gap-2">{children}</div>}
  </div>
);

type DropZoneProps = DropAreaProps & { onDrop: (dropped: Dropped) => void; disabled?: boolean };

/** An area that takes the files dropped on it. */
export function DropZone({ onDrop, disabled = false, ...area }: DropZoneProps) {
  const zone = useRef<HTMLDivElement>(null);
  const isOver = useFileDrop((dropped) => {
    if (!disabled) onDrop(dropped);
  }, zone);
  return (
    <div ref={zone}>
      <DropArea {...area} isOver={isOver && !disabled} />
    </div>
  );
}
