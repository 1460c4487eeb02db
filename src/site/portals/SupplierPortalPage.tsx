/*
 * Shows the sample's view for one supplier inside `PortalFrame`: its purchase orders as cards, its
 * bills as a list and a box for messages. Orders and bills are filtered from the seed once, when
 * the module loads, so they do not follow later changes to the app's data. The buttons only `say`
 * something; confirming an order leaves its status as it was.
 */
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { SectionTitle } from '../../kit/SectionTitle';
import { StatusPill } from '../../kit/StatusPill';
import { formatMoney } from '../../lib/formats/money';
import { PLATFORM_SEED } from '../../state/sample/seed';
import { PORTAL_CARD, PortalFrame } from './PortalFrame';

/**
 * Orders, bills and the company name in the header all depend on this one id, so they cannot drift
 * apart.
 */
const SUPPLIER_ID = 'co-promo';
/**
 * This filter keeps the orders of other suppliers off the page.
 */
const orders = PLATFORM_SEED.purchaseOrders.filter(({ supplierId }) => supplierId === SUPPLIER_ID);
const bills = PLATFORM_SEED.bills.filter(({ supplierId }) => supplierId === SUPPLIER_ID);

/**
 * The cards and the list show just the fields they destructure. The page tells suppliers that
 * customer pricing and margins are hidden, so a field added to the markup has to keep that
 * promise; `cost` is shown as the amount of the order. Among orders only `Draft` gets the warning
 * tone and any other status looks like a success, including one added later. Among bills only
 * `Needs Review` warns and the rest stay neutral. Without orders or bills the headings remain
 * above an empty space.
 */
export const SupplierPortalPage = () => (
  <PortalFrame title="Supplier workspace" companyId={SUPPLIER_ID} status="Connected">
    {(say) => (
      <>
        <SectionTitle
          title="Open purchase orders"
          subtitle="Confirm, update availability, and upload invoices — customer pricing is hidden."
        />
        {orders.map(({ id, number, items, quantity, deliveryDate, workName, cost, status }) => (
          <section key={id} className={PORTAL_CARD}>
            <div className="flex items-center justify-between gap-3">
              <h2 className="font-semibold text-base">{number}</h2>
              <StatusPill tone={status === 'Draft' ? 'warning' : 'success'}>{status}</StatusPill>
            </div>
            <p className="mt-1 text-ink-2">
              {items} · Qty {quantity} · Due {deliveryDate}
            </p>
            <p className="text-ink-2">Related work: {workName}</p>
            <p className="mt-2 font-medium">PO amount: {formatMoney(cost)}</p>
            <div className="mt-4 flex flex-wrap gap-2">
              <PrimaryButton onClick={() => say(`Confirmed ${number}`)}>Confirm PO</PrimaryButton>
              <SecondaryButton onClick={() => say('Availability update sent')}>Update availability</SecondaryButton>
              <SecondaryButton onClick={() => say('Tracking added')}>Add shipping</SecondaryButton>
              <SecondaryButton onClick={() => say('Invoice upload opened')}>Upload invoice</SecondaryButton>
            </div>
          </section>
        ))}
        <section>
          <h2 className="font-semibold text-base">Bills & payment status</h2>
          <ul className="mt-3 divide-y divide-line rounded-lg border border-line bg-panel">
            {bills.map(({ id, number, amount, dueDate, workName, status }) => (
              <li key={id} className="flex items-center justify-between gap-3 px-4 py-2.5">
                <div>
                  <p className="font-medium">
                    {number} · {formatMoney(amount)}
                  </p>
                  <p className="text-ink-3 text-xs">
                    Due {dueDate} · {workName}
                  </p>
                </div>
                <StatusPill tone={status === 'Needs Review' ? 'warning' : 'neutral'}>{status}</StatusPill>
              </li>
            ))}
          </ul>
        </section>
        <section className={PORTAL_CARD}>
          <h2 className="font-semibold text-base">Message the team</h2>
          <p className="mt-1 text-ink-2">
            Customer conversations and margins are never shown here. Start a message about PO confirmation or delivery.
          </p>
          <SecondaryButton className="mt-4" onClick={() => say('Message draft opened')}>
            Message internal team
          </SecondaryButton>
        </section>
      </>
    )}
  </PortalFrame>
);
