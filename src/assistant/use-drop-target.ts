import { type DragEvent, useState } from 'react';
import { type Dropped, dragsFiles, readDrop } from '../lib/dropped-files';

/** Props for an element on which files can be dropped, and whether some are held over it. */
export function useDropTarget(onDrop: ((dropped: Dropped) => void) | undefined) {
  const [isOver, setIsOver] = useState(false);
  const target = onDrop && {
    onDragOver(event: DragEvent) {
      if (!dragsFiles(event)) return;
      event.preventDefault();
      setIsOver(true);
    },
    onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
      if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) setIsOver(false);
    },
    onDrop(event: DragEvent) {
      if (!dragsFiles(event)) return;
      event.preventDefault();
      setIsOver(false);
      onDrop(readDrop(event));
    },
  };
  return { isOver, target };
}
