import type { MouseEvent } from 'react';
import { isPressTaken } from './layers';

/** To spread on the backdrop of a dialog: a press that begins on the backdrop itself closes the dialog. */
export const backdropCloseProps = (onClose: () => void, disabled = false) => ({
  onMouseDown: (event: MouseEvent) => {
    if (event.target !== event.currentTarget) return;
    event.preventDefault(); // The focus would leave the dialog, or the place it is about to return to.
    if (!disabled && !isPressTaken()) onClose();
  },
});
