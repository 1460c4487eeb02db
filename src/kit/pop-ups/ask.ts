export type ConfirmOptions = {
  title: string;
  message?: string;
  confirmLabel?: string;
  cancelLabel?: string;
  /** Red for what can't be taken back, unless told otherwise. */
  tone?: 'danger' | 'accent';
};

export type PromptOptions = ConfirmOptions & {
  defaultValue?: string;
  placeholder?: string;
  fieldLabel?: string;
  /** An empty answer is none, unless this is false. */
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

/** Asks for a yes or no, from anywhere; the browser's own dialog answers on a page without a host. */
export const askConfirm: ConfirmAsk = async (options) =>
  confirmAsk ? confirmAsk(options) : window.confirm(asText(options));

/** Asks for one line of text. Gives it trimmed, or null when nobody answered. */
export const askPrompt: PromptAsk = async (options) => {
  if (promptAsk) return promptAsk(options);
  const answer = window.prompt(asText(options), options.defaultValue ?? '')?.trim();
  return answer || (answer === '' && options.required === false) ? answer : null;
};
