type Tell = (message: string, why: string) => void;

let showNotice: Tell | null = null;

/** Called by the page that shows notices, and with null when it goes. */
export const registerTell = (tell: Tell | null) => {
  showNotice = tell;
};

/** Says in a notice why a save was refused whose screen is gone. Without notices on the page, the browser says it. */
export function tellRefusal(screen: string, why: string) {
  const message = `Not saved in “${screen}”: ${why}`;
  if (showNotice) showNotice(message, why);
  else window.alert(message);
}
