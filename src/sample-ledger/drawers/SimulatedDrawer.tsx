import type { ReactNode } from 'react';
import { FormError } from '../../kit/fields/Field';
import { Drawer } from '../../kit/pop-ups/Drawer';
import type { PlatformData } from '../../state/data';
import type { ActionResult } from '../../state/updates';

/** The typed amounts that an action needs, by the names of their fields. */
export type TypedAmounts = Record<string, number | undefined>;

export type LedgerDrawerProps = {
  data: PlatformData;
  invoiceId: string;
  busy: boolean;
  error: string | null;
  onClose: () => void;
  /**
   * Runs an operation of the ledger, or refuses it while one of its amounts can't be read. The drawer is closed after a
   * success and gets `error` after a refusal.
   */
  onRun: (action: () => ActionResult, amounts?: TypedAmounts) => void;
};

type SimulatedDrawerProps = Pick<LedgerDrawerProps, 'error' | 'onClose'> & {
  title: string;
  subtitle: string;
  children: ReactNode;
};

export const SimulatedDrawer = ({ error, children, ...head }: SimulatedDrawerProps) => (
  <Drawer open eyebrow="Simulated" closesOnBackdrop={false} {...head}>
    {/* The error stays in sight when the refused button is far down in the drawer. */}
    {error && (
      <div className="sticky top-0 z-sticky mb-4 rounded-md bg-raised">
        <FormError>{error}</FormError>
      </div>
    )}
    <div className="space-y-4 divide-y divide-line [overflow-wrap:anywhere]">{children}</div>
  </Drawer>
);

/** Fields and buttons of a drawer that belong together. A line separates one group from the next. */
export const DrawerGroup = ({ children }: { children: ReactNode }) => (
  <div className="space-y-3 not-last:pb-4">{children}</div>
);

export const ButtonRow = ({ children }: { children: ReactNode }) => (
  <div className="flex flex-wrap gap-2">{children}</div>
);
