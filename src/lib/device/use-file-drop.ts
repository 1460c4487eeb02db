import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { type Dropped, dragsFiles, readDrop } from './dropped-files';

/**
 * Handles files dropped on `zone`, or anywhere on the page without one, and returns whether files are being dragged
 * over it. Drops outside the zone are refused, or the browser might open the file in place of the page.
 */
export function useFileDrop(onDrop: (dropped: Dropped) => void, zone?: RefObject<HTMLElement | null>): boolean {
  const [isOver, setIsOver] = useState(false);
  const take = useEffectEvent(onDrop);
  useEffect(() => {
    const isInZone = ({ target }: DragEvent) => !zone || Boolean(zone.current?.contains(target as Node));
    const over = (event: DragEvent) => {
      if (!event.dataTransfer || !dragsFiles(event)) return;
      const isMeant = isInZone(event);
      setIsOver(isMeant);
      // Another drop zone may already have accepted this drag.
      if (!isMeant && event.defaultPrevented) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = isMeant ? 'copy' : 'none';
    };
    const leave = ({ relatedTarget }: DragEvent) => {
      if (!relatedTarget) setIsOver(false);
    };
    const drop = (event: DragEvent) => {
      if (!dragsFiles(event)) return;
      event.preventDefault();
      setIsOver(false);
      if (isInZone(event)) take(readDrop(event));
    };
    window.addEventListener('dragover', over);
    window.addEventListener('dragleave', leave);
    window.addEventListener('drop', drop);
    return () => {
      window.removeEventListener('dragover', over);
      window.removeEventListener('dragleave', leave);
      window.removeEventListener('drop', drop);
    };
  }, [zone]);
  return isOver;
}
