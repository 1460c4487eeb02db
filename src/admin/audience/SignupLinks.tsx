/*
 * Shows the public signup address and the invite links side by side. It keeps no state of its own:
 * copying, creating and revoking are handed to the callbacks, and the list changes when new
 * `invites` come in.
 */
import { SecondaryButton } from '../../kit/Button';
import { Surface } from '../../kit/Surface';
import { type NewsletterInvite, publicNewsletterUrl } from '../../newsletter/newsletter-api';
import { LineForm } from './LineForm';

type SignupLinksProps = {
  /**
   * Revoked invites belong in here as well. They stay in the list, marked as revoked and without a
   * Revoke button. An empty list shows a line of text instead.
   */
  invites: NewsletterInvite[];
  /**
   * Disables creating and revoking. The copy buttons stay usable, since copying changes nothing on
   * the server.
   */
  busy: boolean;
  /**
   * Gets the full address, either the public one or that of an invite. An invite without an
   * address has no copy button.
   */
  onCopy: (address: string) => void;
  /**
   * Must resolve to true only when the invite was created: `LineForm` empties its field on true
   * and keeps the typed label on false. The label may be empty.
   */
  onCreate: (label: string) => Promise<boolean>;
  /**
   * The invite passed here comes without its `signup_url`, which the list takes out for the copy
   * button. Rely on the `id`.
   */
  onRevoke: (invite: NewsletterInvite) => void;
};

/**
 * Shared by both headings. The common minimum height keeps their titles level, though one has a
 * button beside it and the other a whole form.
 */
const HEAD = 'flex min-h-9 flex-wrap items-center justify-between gap-x-4 gap-y-2';

/** The public signup address beside the invite links. */
export const SignupLinks = ({ invites, busy, onCopy, onCreate, onRevoke }: SignupLinksProps) => (
  <div className="grid grid-cols-1 gap-3 lg:grid-cols-[2fr_3fr]">
    <Surface className="p-4">
      <div className={HEAD}>
        <h2 className="font-semibold text-base">Public signup</h2>
        <SecondaryButton onClick={() => onCopy(publicNewsletterUrl())}>Copy URL</SecondaryButton>
      </div>
      <p className="mt-2 select-all text-ink-2 [overflow-wrap:anywhere]">{publicNewsletterUrl()}</p>
    </Surface>
    <Surface className="min-w-0 p-4">
      <div className={HEAD}>
        <h2 className="font-semibold text-base">Invite links</h2>
        <LineForm label="Label (optional)" action="Create" busy={busy} onSend={onCreate} />
      </div>
      {invites.length === 0 && <p className="mt-2 text-ink-2">No invites yet.</p>}
      <ul className="-mx-1 mt-2 max-h-28 divide-y divide-line overflow-y-auto px-1 empty:hidden">
        {invites.map(({ signup_url: address, ...invite }) => (
          <li key={invite.id} className="flex items-center gap-1.5 py-1.5">
            <div className="min-w-0 flex-1">
              <p className="flex font-medium">
                <span title={invite.label ?? undefined} className="truncate">
                  {invite.label || 'Untitled'}
                </span>
                {invite.revoked_at && <span className="whitespace-pre font-normal text-ink-3"> (revoked)</span>}
              </p>
              <p className="figures text-ink-3 text-xs">
                Uses {invite.use_count}
                {typeof invite.max_uses === 'number' && ` / ${invite.max_uses}`}
              </p>
            </div>
            {address && (
              <SecondaryButton size="sm" title={address} onClick={() => onCopy(address)}>
                Copy
              </SecondaryButton>
            )}
            {!invite.revoked_at && (
              <SecondaryButton size="sm" className="text-danger!" disabled={busy} onClick={() => onRevoke(invite)}>
                Revoke
              </SecondaryButton>
            )}
          </li>
        ))}
      </ul>
    </Surface>
  </div>
);
