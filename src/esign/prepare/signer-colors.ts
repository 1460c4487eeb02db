const SIGNER_COLORS = [
  '[--signer:var(--color-signer-sky)]',
  '[--signer:var(--color-signer-violet)]',
  '[--signer:var(--color-signer-emerald)]',
  '[--signer:var(--color-signer-orange)]',
  '[--signer:var(--color-signer-rose)]',
  '[--signer:var(--color-signer-teal)]',
];

/** The class that sets `--signer` to a signer's colour, from which dots, borders, tints and rings take theirs. */
export const signerColor = (index: number) => SIGNER_COLORS.at(index % SIGNER_COLORS.length);

export const SIGNER_DOT = 'size-2.5 shrink-0 rounded-full bg-(--signer)';
