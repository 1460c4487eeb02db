import { useAuth } from '../../auth/AuthProvider';
import { buttonClass } from '../../kit/Button';
import { ArrowRightIcon } from '../../kit/icons';
import { Link } from '../../site-frame/Link';

type StartLinkProps = { label: string; look: 'primary' | 'secondary'; hasArrow?: boolean; className: string };

/** Leads a visitor to sign-up under `label`, and a signed-in person to the workspace. */
export function StartLink({ label, look, hasArrow = false, className }: StartLinkProps) {
  const { user } = useAuth();
  return (
    <Link
      // A new element in place of a changed one, so that no text moves when the sign-in state arrives.
      key={user ? 'app' : 'signup'}
      to={user ? '/app' : '/login?mode=signup'}
      className={buttonClass(look, 'lg', className)}
    >
      {user ? 'Open App' : label}
      {hasArrow && <ArrowRightIcon size={16} />}
    </Link>
  );
}

/** The main button with a note for visitors. The hidden note keeps its room. */
export function MainAction({ note, className }: { note: string; className: string }) {
  const { user } = useAuth();
  return (
    <div className={`flex items-center gap-x-4 gap-y-3 ${className}`}>
      <StartLink label="Get Started Free" look="primary" hasArrow className="h-11! w-46 text-lg!" />
      <p className={`text-base text-ink-3 ${user ? 'invisible' : ''}`}>{note}</p>
    </div>
  );
}
