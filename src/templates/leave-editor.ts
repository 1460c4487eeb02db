import { askConfirm } from '../kit/pop-ups/ask';

export const confirmLeavingTemplate = () =>
  askConfirm({
    title: 'Leave without saving?',
    message: 'You have unsaved invoice template changes.',
    confirmLabel: 'Leave',
    tone: 'accent',
  });
