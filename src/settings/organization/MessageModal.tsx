/*
 * Shows a title and a message in a small alert dialog, where the button and the dialog's own
 * closing both call `onClose`.
 */
import { SecondaryButton } from '../../kit/Button';
import { Dialog } from '../../kit/pop-ups/Dialog';

export type Message = { title: string; message: string };

export const MessageModal = ({ title, message, onClose }: Message & { onClose: () => void }) => (
  <Dialog
    role="alertdialog"
    size="sm"
    layer="z-confirm"
    title={title}
    detail={message}
    onClose={onClose}
    footer={<SecondaryButton onClick={onClose}>Close</SecondaryButton>}
  />
);
