export type ConfirmOptions = {
  title: string;
  message?: string;
  confirmLabel?: string;
  cancelLabel?: string;
  /** The colour of the confirm button. The default is "danger" for a confirmation and "accent" for a prompt. */
  tone?: 'danger' | 'accent';
};

export type PromptOptions = ConfirmOptions & {
  defaultValue?: string;
  placeholder?: string;
  fieldLabel?: string;
  /** An empty answer is refused unless `required` is false. */
  required?: boolean;
};

type ConfirmAsk = (options: ConfirmOptions) => Promise<boolean>;
type PromptAsk = (options: PromptOptions) => Promise<string | null>;

let confirmAsk: ConfirmAsk | null = null;
let promptAsk: PromptAsk | null = null;

export const registerConfirmAsk = (ask: ConfirmAsk | null) => {
  confirmAsk = ask;
};
export const registerPromptAsk = (ask: PromptAsk | null) => {
  promptAsk = ask;
};

const asText = ({ title, message }: ConfirmOptions) => (message ? `${title}\n\n${message}` : title);

export const askInBrowser = (options: ConfirmOptions) => window.confirm(asText(options));

/** Asks a yes-or-no question. Falls back to `window.confirm` on a page without a `ConfirmHost`. */
export const askConfirm: ConfirmAsk = async (options) => (confirmAsk ? confirmAsk(options) : askInBrowser(options));

/** Asks for one line of text. Resolves to the trimmed text, or to null when cancelled. */
export const askPrompt: PromptAsk = async (options) => {
  if (promptAsk) return promptAsk(options);
  const answer = window.prompt(asText(options), options.defaultValue ?? '')?.trim();
  return answer || (answer === '' && options.required === false) ? answer : null;
};

/** Asks before something is deleted for good. `what` ends the title "Delete …?", and `losses` says what goes with it. */
export const confirmDelete = (what: string, losses = '') =>
  askConfirm({ title: `Delete ${what}?`, message: `${losses} This cannot be undone.`.trim(), confirmLabel: 'Delete' });
