export type Dropped = {
  files: File[];
  /** Whether the drop included a folder. Folders can't be read as files and are left out of `files`. */
  hasFolder: boolean;
};

type Drag = { dataTransfer: DataTransfer | null };

/** Whether the drag carries files, as opposed to text or other page content. */
export const dragsFiles = ({ dataTransfer }: Drag) => dataTransfer?.types.includes('Files') ?? false;

export function readDrop({ dataTransfer }: Drag): Dropped {
  const items = [...(dataTransfer?.items ?? [])].filter(({ kind }) => kind === 'file');
  const isFolder = items.map((item) => item.webkitGetAsEntry?.()?.isDirectory ?? false);
  const files = [...(dataTransfer?.files ?? [])].filter((_, index) => !isFolder[index]);
  return { files, hasFolder: isFolder.includes(true) };
}
