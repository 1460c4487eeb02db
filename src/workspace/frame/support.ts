import { SUPPORT_EMAIL } from '../../lib/settings';

export const SUPPORT_MAIL_LINK = `mailto:${SUPPORT_EMAIL}`;
