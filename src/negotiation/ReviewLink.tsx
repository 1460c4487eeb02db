import { type ComponentProps, useState } from 'react';
import { SecondaryButton } from '../kit/Button';
import { copyText } from '../lib/device/copy-text';
import { linkOnThisOrigin } from '../lib/untrusted/token-link';

export const shownLink = (link: string | null | undefined) => linkOnThisOrigin(link ?? '', '/negotiate/');

export const LinkText = ({ link }: { link: string }) => (
  <p className="select-all break-all rounded-md bg-sunken px-3 py-2 text-ink-2 text-xs">{link}</p>
);

export function CopyLinkButton({ link, ...button }: { link: string } & ComponentProps<typeof SecondaryButton>) {
  // A fresh link replaces the one that was copied, and must not read as copied itself.
  const [copied, setCopied] = useState<string | null>(null);
  return (
    <SecondaryButton
      {...button}
      aria-live="polite"
      onClick={async () => setCopied((await copyText(link)) ? link : null)}
    >
      {copied === link ? 'Copied' : 'Copy link'}
    </SecondaryButton>
  );
}
