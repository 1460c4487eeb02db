import type { ReactNode } from 'react';

const CARD = 'rounded-lg border border-line bg-panel shadow-card';

/** A card. With `onClick`, the whole card is a button. */
export const Surface = ({
  children,
  className = '',
  onClick,
}: {
  children: ReactNode;
  className?: string;
  onClick?: () => void;
}) =>
  onClick ? (
    <button
      type="button"
      onClick={onClick}
      className={`${CARD} w-full text-left transition-colors hover:border-edge hover:bg-hover ${className}`}
    >
      {children}
    </button>
  ) : (
    <div className={`${CARD} ${className}`}>{children}</div>
  );
