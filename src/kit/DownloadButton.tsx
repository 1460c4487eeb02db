import type { ComponentProps } from 'react';
import { GhostButton, SecondaryButton } from './Button';
import { DownloadIcon } from './icons';
import { useSaving } from './use-saving';

type DownloadButtonProps = Omit<ComponentProps<typeof SecondaryButton>, 'size' | 'busy' | 'onClick' | 'children'> & {
  look?: 'secondary' | 'ghost';
  hasIcon?: boolean;
  /** Ends when the file is saved, and tells itself why it could not be. */
  onDownload: () => unknown;
};

/** Saves a file. Until that has arrived, which can take long, the button says so and saves no second one. */
export function DownloadButton({ look = 'secondary', hasIcon = false, onDownload, ...rest }: DownloadButtonProps) {
  const { busy, save } = useSaving();
  const Button = look === 'ghost' ? GhostButton : SecondaryButton;
  return (
    <Button size="sm" busy={busy} onClick={() => save(onDownload)} {...rest}>
      {hasIcon && <DownloadIcon size={12} className="text-ink-3" />}
      {busy ? 'Downloading…' : 'Download'}
    </Button>
  );
}
