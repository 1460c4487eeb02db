import type { MouseEvent } from 'react';
import { isPressTaken } from './layers';

/** Props for a dialog's backdrop: a press that begins on the backdrop itself closes the dialog. */
export const backdropCloseProps = (onClose: () => void, disabled = false) => ({
  onMouseDown: (event: MouseEvent) => {
    if (event.target !== event.currentTarget) return;
    event.preventDefault(); // By default, the press would take the focus from the dialog or its opener.
    if (!disabled && !isPressTaken()) onClose();
  },
});
