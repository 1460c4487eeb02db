import { askConfirm } from '../kit/pop-ups/ask';
import { isolate } from '../lib/formats/names';

const WHY_NOT = {
  client: 'Its new contract belongs in a new project.',
  vendor: 'If you pay both, the 1099s count them apart.',
};

/** Asks before a client or a vendor that is listed already gets a second entry. */
export const askForSecond = (kind: keyof typeof WHY_NOT, listed: { name: string }) =>
  askConfirm({
    title: `Create a second ${isolate(listed.name)}?`,
    message: `There is one already. ${WHY_NOT[kind]}`,
    confirmLabel: 'Create',
    tone: 'accent',
  });
