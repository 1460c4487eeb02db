import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { type Dropped, dragsFiles, readDrop } from './dropped-files';

/**
 * Takes files that fall into the zone, without one anywhere on the page, and tells whether some are held over it.
 * Files that miss are refused: left to itself the browser would open them, maybe in place of the page and all that was
 * typed there.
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
      // They may be over another zone.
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
