type Tell = (message: string) => void;

let showNotice: Tell | null = null;

/** Called by the page that shows notices, and with null when it goes. */
export const registerTell = (tell: Tell | null) => {
  showNotice = tell;
};

/** Says in a notice what went wrong, for a screen that is gone. Without notices on the page, the browser says it. */
export const tellFailure: Tell = (message) => (showNotice ? showNotice(message) : window.alert(message));
