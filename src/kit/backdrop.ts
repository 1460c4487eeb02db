import type { MouseEvent } from 'react';
import { isPressTaken } from './layers';

/** To spread on the backdrop of a dialog: a press that begins on the backdrop itself closes the dialog. */
export const backdropCloseProps = (onClose: () => void, disabled = false) => ({
  onMouseDown: (event: MouseEvent) => {
    if (event.target !== event.currentTarget || disabled || isPressTaken()) return;
    // The browser would take the focus to the place under the pointer after it has been put back.
    event.preventDefault();
    onClose();
  },
});
