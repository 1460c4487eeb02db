/*
 * Shows the sample work as its customer sees it, inside `PortalFrame`. A reduced copy of the work
 * is built once when the module loads, and the page hands that copy to `WorkDetailPage`. The
 * buttons change no data; they pass a message to `say`, which the frame shows as a notice.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { formatMoney } from '../../lib/formats/money';
import { welcomeKit } from '../../state/sample/works/welcome-kit';
import { WorkDetailPage } from '../../work/page/WorkDetailPage';
import { stageLabel } from '../../work/work-labels';
import { PORTAL_CARD, PortalFrame } from './PortalFrame';

/** The sample work without what only its own team may see. */
const work = {
  ...welcomeKit,
  activity: welcomeKit.activity.filter(({ visibility }) => visibility === 'customer'),
  financials: { ...welcomeKit.financials, supplierCost: 0, otherCosts: 0, expectedProfit: 0, marginPct: 0 },
};

/**
 * Everything below must read the copy `work`, not `welcomeKit`: the copy has only the activity
 * marked `customer`, and zeros for costs, profit and margin. Its other fields are taken over as
 * they are, so a field meant for the team alone needs its own override there. The open balance is
 * a fixed sample figure, not derived from the work.
 */
export function CustomerPortalPage() {
  const [tab, setTab] = useState('financials');
  return (
    <PortalFrame title="Shared workspace" companyId="co-orvik" status={stageLabel(work.stage)}>
      {(say) => (
        <>
          <div>
            <h1 className="font-semibold text-2xl">{work.name}</h1>
            <p className="mt-1 text-base text-ink-2">
              Review the offer, comment, approve, and track status — without the internal ops tools.
            </p>
          </div>
          <div className="flex flex-wrap gap-2">
            <PrimaryButton onClick={() => say('Quote approved — thank you')}>Approve quote</PrimaryButton>
            <SecondaryButton onClick={() => say('Change request sent')}>Request change</SecondaryButton>
            <SecondaryButton onClick={() => say('Upload PO opened')}>Upload PO</SecondaryButton>
          </div>
          <div className="max-md:-mx-4">
            <WorkDetailPage work={work} detailTab={tab} onDetailTab={setTab} onToast={say} hideCosts hideBack />
          </div>
          <section className={PORTAL_CARD}>
            <h2 className="font-semibold text-base">Your invoice</h2>
            <p className="mt-1 text-ink-2">
              Related invoice will appear here after fulfillment. Current open balance on account:{' '}
              <strong className="font-semibold text-ink">{formatMoney(28_400)}</strong>.
            </p>
          </section>
        </>
      )}
    </PortalFrame>
  );
}
