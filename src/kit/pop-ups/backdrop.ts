import type { MouseEvent } from 'react';
import { innermost, isPressTaken } from './layers';

/** Props for a dialog's backdrop: a press that begins on the backdrop itself does what Escape does. */
export const backdropCloseProps = (disabled: boolean) => ({
  onMouseDown: (event: MouseEvent) => {
    if (event.target !== event.currentTarget) return;
    event.preventDefault(); // By default, the press would take the focus from the dialog or its opener.
    if (!disabled && !isPressTaken()) innermost()?.close();
  },
});
