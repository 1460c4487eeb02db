/*
 * Chooses what the payments page shows and holds the chosen goal. `usePayments` supplies one
 * `panel` object that the goals share, and `viewOf` turns its state into either a waiting screen,
 * a note or the goals themselves. Someone who cannot manage the company gets only their own
 * account, without tabs. For an administrator the goals are mounted together and `GoalTabs`
 * changes which one is visible.
 */
import { type ComponentProps, type KeyboardEvent, type ReactNode, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { Note } from '../../kit/Note';
import { Surface } from '../../kit/Surface';
import { LoadingState } from '../../kit/states';
import { isApiConfigured } from '../../lib/build-settings';
import { InvoicePaymentOptions } from './InvoicePaymentOptions';
import { InvoicesGoal } from './InvoicesGoal';
import { PayGoal } from './PayGoal';
import { firstGoal, PAYMENT_GOALS, type PaymentGoal, type PaymentReturn, viewOf } from './payments-state';
import { ReceiveGoal } from './ReceiveGoal';
import { usePayments } from './use-payments';

type PaymentMethodsPanelProps = {
  canManage: boolean;
  /**
   * Taken from the props of `InvoicePaymentOptions`, so the two signatures cannot drift apart.
   */
  onInvoiceDefaults: ComponentProps<typeof InvoicePaymentOptions>['onDefaults'];
  variant?: 'org' | 'vendor';
  /** Set when the page was entered by a way back from Stripe. It must stay the same object while the panel shows. */
  returnedTo?: PaymentReturn;
};

export function PaymentMethodsPanel(props: PaymentMethodsPanelProps) {
  const { canManage, variant = 'org', returnedTo, onInvoiceDefaults } = props;
  const { getToken } = useAuth();
  // Null stands for a build without a configured API, where there is nothing to ask for a token.
  const panel = usePayments(isApiConfigured ? getToken : null, canManage, returnedTo);
  // The initializer runs on the first render only, so a later change of mode does not move the
  // person to another tab.
  const [goal, setGoal] = useState(() => firstGoal(panel.mode));

  // The hooks have to stay above these early returns, since React needs the same hooks in the same
  // order on each render.
  const view = viewOf(panel, canManage);
  if (view === 'opening') return <LoadingState label="Opening Stripe again…" />;
  if (view === 'loading') return <LoadingState label="Loading payments" />;
  if (view === 'needs-administrator') return <Note>An administrator has to open Stripe for this company.</Note>;
  if (view === 'returning') {
    return (
      <Surface className="p-4">
        <h2 className="font-semibold text-base text-ink">Back from Stripe</h2>
        <LoadingState label="Checking Stripe…" />
      </Surface>
    );
  }

  const receive = <ReceiveGoal panel={panel} isVendor={variant === 'vendor'} />;
  if (!canManage) return receive;
  const status = panel.status.value;
  // The `Record` type makes the compiler ask for content when a goal is added. The invoice options
  // wait until a status has been read, because they need its value.
  const contents: Record<PaymentGoal, ReactNode> = {
    receive,
    pay: <PayGoal panel={panel} />,
    invoices: (
      <>
        <InvoicesGoal panel={panel} />
        {status && <InvoicePaymentOptions status={status} getToken={panel.getToken} onDefaults={onInvoiceDefaults} />}
      </>
    ),
  };
  return (
    <div className="flex gap-4 max-xl:flex-col xl:gap-6">
      <GoalTabs goal={goal} onGoal={setGoal} />
      <div className="flex min-w-0 flex-1 flex-col gap-4">
        {panel.notice && <Note tone={status?.ready ? 'success' : 'warning'}>{panel.notice}</Note>}
        {/* Every goal stays mounted, so that a typed code is still there after a look at another goal. */}
        {PAYMENT_GOALS.map(({ id, label }) => (
          <div key={id} role="tabpanel" aria-label={label} hidden={id !== goal}>
            {contents[id]}
          </div>
        ))}
      </div>
    </div>
  );
}

/**
 * Only the chosen tab can be reached with the Tab key; the arrow keys move between the tabs.
 */
function GoalTabs({ goal, onGoal }: { goal: PaymentGoal; onGoal: (goal: PaymentGoal) => void }) {
  const moveByArrow = ({ key, altKey, metaKey, currentTarget }: KeyboardEvent<HTMLElement>) => {
    const step = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }[key];
    // Other keys have no step. Alt and Meta with an arrow are left to the browser, which may use
    // them to go back or forward.
    if (!step || altKey || metaKey) return;
    const tabs = [...currentTarget.querySelectorAll('button')];
    // The buttons are drawn from `PAYMENT_GOALS`, so the indexes agree. `at` accepts negatives,
    // which makes both ends wrap: with three tabs, 0 - 1 gives -1, the last, and 2 + 1 gives 3 % 3
    // = 0, the first.
    const next = tabs.at((PAYMENT_GOALS.findIndex(({ id }) => id === goal) + step) % tabs.length);
    next?.focus();
    // The click runs the tab's own handler, so the choice follows the focus.
    next?.click();
  };
  return (
    <div className="shrink-0 xl:w-56">
      <p className="caps px-2.5 pb-2 text-ink-3 max-xl:hidden">Goals</p>
      <div
        role="tablist"
        aria-label="What you want to set up"
        onKeyDown={moveByArrow}
        className="flex gap-1 max-sm:flex-col xl:flex-col"
      >
        {PAYMENT_GOALS.map(({ id, label }) => (
          <button
            key={id}
            type="button"
            role="tab"
            aria-selected={id === goal}
            tabIndex={id === goal ? 0 : -1}
            onClick={() => onGoal(id)}
            className="min-h-8 rounded-md px-2.5 py-1.5 text-left text-ink-2 text-sm transition-colors hover:bg-press aria-selected:bg-accent-soft aria-selected:font-medium aria-selected:text-accent-ink max-sm:min-h-10"
          >
            {label}
          </button>
        ))}
      </div>
    </div>
  );
}
