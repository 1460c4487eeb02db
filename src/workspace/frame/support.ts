import type { MouseEvent } from 'react';
import { HELP_CHAT_SCRIPT_URL, SUPPORT_EMAIL } from '../../lib/build-settings';

const SUPPORT_MAIL_LINK = `mailto:${SUPPORT_EMAIL}`;

/** Opens the help chat, or an e-mail to support if the chat is unavailable. */
export async function openHelp() {
  try {
    const { openHelpChat } = await import('../../assistant/help-chat');
    await openHelpChat();
  } catch {
    window.location.assign(SUPPORT_MAIL_LINK);
  }
}

/** Props to spread on a link that opens help. */
export const helpLink = {
  href: SUPPORT_MAIL_LINK,
  onClick: (event: MouseEvent) => {
    if (!HELP_CHAT_SCRIPT_URL) return;
    event.preventDefault();
    void openHelp();
  },
};
