/*
 * Puts the landing page together and settles the order of its two dialogs. The address is read
 * after mounting; if it asks for the thanks dialog, that one comes first and holds the update
 * popup back until it is closed.
 */
import { useEffect, useState } from 'react';
import { writeAddress } from '../../lib/address-bar';
import { SitePageShell } from '../../site-frame/SitePageShell';
import type { PostTeaser } from '../blog/blog-post';
import { PRICING_PROMOTION } from '../plans';
import { Capabilities } from './Capabilities';
import { Comparison } from './Comparison';
import { MainAction } from './call-to-action';
import { EarlyAccessThanksDialog } from './EarlyAccessThanksDialog';
import { Hero } from './Hero';
import { LatestUpdatePopup } from './LatestUpdatePopup';
import { Pricing } from './Pricing';

/** Whether the address asks for the thanks dialog. The parameter is removed, so that a reload does not ask again. */
function takeThanks() {
  const address = new URL(window.location.href);
  if (address.searchParams.get('earlyAccess') !== 'thanks') return false;
  // Other parameters and the hash survive: `/?a=1&earlyAccess=thanks#pricing` becomes
  // `/?a=1#pricing`.
  address.searchParams.delete('earlyAccess');
  writeAddress(address.pathname + address.search + address.hash, 'replace');
  return true;
}

export function PlovrinLanding({ newestPost }: { newestPost?: PostTeaser }) {
  const [isThanking, setThanking] = useState(false);
  // An effect keeps `window` out of rendering, so the first render does not depend on the address.
  // The state is only ever set to true here: when React's strict mode runs the effect twice, the
  // second run finds the parameter gone and leaves the dialog open.
  useEffect(() => {
    if (takeThanks()) setThanking(true);
  }, []);

  return (
    <SitePageShell home>
      {isThanking && <EarlyAccessThanksDialog onClose={() => setThanking(false)} />}
      <LatestUpdatePopup newestPost={newestPost} isHeldBack={isThanking} />
      <Hero />
      <Capabilities />
      <Comparison />
      <Pricing />
      <section id="get-started" className="scroll-mt-14 border-line border-t px-4 py-20 text-center lg:py-28">
        <h2 className="text-balance font-semibold text-2xl text-ink sm:text-3xl">Begin with your next contract.</h2>
        <p className="mx-auto mt-4 max-w-md text-ink-2 text-lg">
          Upload it, check what Plovrin has read, and send the first invoice from there.
        </p>
        <MainAction note={`${PRICING_PROMOTION} No spam. No card required.`} className="mt-8 flex-col" />
      </section>
    </SitePageShell>
  );
}
