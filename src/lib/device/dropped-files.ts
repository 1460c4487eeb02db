/** What a person lets fall on the page. */
export type Dropped = {
  files: File[];
  /** A folder was among it. It looks like a file, but can't be read as one. */
  hasFolder: boolean;
};

type Drag = { dataTransfer: DataTransfer | null };

/** Whether files are dragged, and not a text or a picture of the page. */
export const dragsFiles = ({ dataTransfer }: Drag) => dataTransfer?.types.includes('Files') ?? false;

export function readDrop({ dataTransfer }: Drag): Dropped {
  const items = [...(dataTransfer?.items ?? [])].filter(({ kind }) => kind === 'file');
  const isFolder = items.map((item) => item.webkitGetAsEntry?.()?.isDirectory ?? false);
  const files = [...(dataTransfer?.files ?? [])].filter((_, index) => !isFolder[index]);
  return { files, hasFolder: isFolder.includes(true) };
}
