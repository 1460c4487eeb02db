import type { ComponentProps } from 'react';
import { Dialog } from '../../kit/pop-ups/Dialog';

/** The frame of the chat's dialogs. A field marked `data-first` gets the focus on opening. */
export const ChatDialog = ({ children, ...frame }: ComponentProps<typeof Dialog>) => (
  <Dialog risesOnPhones firstFocus={(dialog) => dialog.querySelector<HTMLElement>('[data-first]') ?? dialog} {...frame}>
    {children && (
      <div className={`grid grid-cols-1 gap-4 [overflow-wrap:anywhere] ${frame.footer ? '' : 'pb-4'}`}>{children}</div>
    )}
  </Dialog>
);
