import { SUPPORT_EMAIL } from '../lib/build-settings';

export const ACCOUNT_DELETION_NOTE = `Your account will be marked as deleted and you will be signed out at once. It is deleted permanently 7 days later. To restore it before then, email ${SUPPORT_EMAIL} from the email address you registered with.`;
export const ACCOUNT_DELETED_MESSAGE = `This account has been deleted. It is removed permanently 7 days after it was deleted; to restore it before then, email ${SUPPORT_EMAIL} from the address you registered with.`;

export const isAccountDeletedError = (text: string) => text.startsWith('This account has been deleted');

const INCORRECT = 'The email or password is incorrect.';
const SIGN_IN_ERRORS: Record<string, string | undefined> = {
  'auth/invalid-credential': INCORRECT,
  'auth/wrong-password': INCORRECT,
  'auth/user-not-found': INCORRECT,
  'auth/invalid-email': INCORRECT,
  'auth/user-disabled': ACCOUNT_DELETED_MESSAGE,
  'auth/too-many-requests': 'Too many attempts. Wait a few minutes, or reset your password.',
  'auth/network-request-failed': 'Could not reach the sign-in service. Check your connection.',
  'auth/popup-blocked': "Your browser has blocked Google's window. Try again, or allow pop-ups for this site.",
  // The library tells no more when Google's script is blocked or can't be reached.
  'auth/internal-error': "Google's sign-in did not load. Check your connection, or whether an extension blocks it.",
  'auth/unauthorized-domain': "This domain is not in the Firebase project's authorized domains.",
};

export const failureCode = (failure: unknown) => (failure as { code?: string } | null)?.code ?? '';

export const signInErrorMessage = (failure: unknown) =>
  SIGN_IN_ERRORS[failureCode(failure)] ?? (failure instanceof Error ? failure.message : String(failure));
