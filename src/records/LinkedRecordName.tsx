type LinkedRecordNameProps = { label: string; onOpen?: () => void; className?: string };

/** The name of a related record. With `onOpen` it is a link, whose press does not reach the row beneath it. */
export function LinkedRecordName({ label, onOpen, className }: LinkedRecordNameProps) {
  if (!onOpen || !label || label === '—') return <span className={className}>{label}</span>;
  return (
    <button
      type="button"
      onClick={(event) => {
        event.stopPropagation();
        onOpen();
      }}
      className="min-w-0 max-w-full overflow-clip text-ellipsis align-top text-left underline-offset-2 hover:text-accent-ink hover:underline"
    >
      {className ? <span className={className}>{label}</span> : label}
    </button>
  );
}
