/*
 * Draws the opening section of the landing page: headline, main action, app badges, a note on
 * payments and the product picture. It keeps no state; the badge addresses come from the build
 * settings, and the sign-in state matters only inside `MainAction`. From the `lg` breakpoint on,
 * text and picture stand side by side, and below it they stack.
 */
import { LockIcon } from '../../kit/icons';
import { ANDROID_APK_URL, IOS_APP_URL } from '../../lib/build-settings';
import { MainAction } from './call-to-action';
import { HeroPicture } from './HeroPicture';
import { AndroidApkBadge, AppStoreBadge } from './store-badges';

/**
 * The container is at most 72rem wide, so `50vw - 36rem` is the free margin beside it, which the
 * picture gets on top of its column. In a 1600px window with 16px to the rem that adds 800 - 576 =
 * 224px; at 1100px the difference is negative and `max` makes it 0. `max-w-270` still caps the
 * result.
 */
export const Hero = () => (
  <section className="overflow-x-clip">
    <div className="mx-auto grid max-w-6xl grid-cols-1 items-start gap-12 px-4 pt-12 pb-16 sm:px-6 lg:grid-cols-[29.5rem_minmax(0,1fr)] lg:py-20">
      {/* The text is not centred vertically: it would jump when the browser paints it before parsing the picture. */}
      <div className="lg:pt-4">
        <h1 className="font-semibold text-3xl text-ink sm:text-4xl">
          <span className="relative">
            Signed
            <svg
              viewBox="0 0 150 12"
              aria-hidden="true"
              className="absolute -bottom-0.5 left-0 w-full overflow-visible fill-accent"
            >
              <path d="M0 10.5C45 3 100 .5 150 2 100 3 48 6 1 12.5Z" />
            </svg>
          </span>
          , billed, <br />
          and paid on time.
        </h1>
        <p className="mt-6 max-w-md text-ink-2 text-lg">
          Plovrin carries each job from the contract to the payment, so a small team can run its documents, invoices and
          bills from one calm place.
        </p>
        <MainAction note="Free to start. No card required." className="mt-8 flex-wrap" />
        <div id="get-the-app" className="mt-10 flex scroll-mt-24 flex-wrap gap-3">
          <AppStoreBadge href={IOS_APP_URL} />
          <AndroidApkBadge href={ANDROID_APK_URL} />
        </div>
        <div className="mt-8 flex items-center gap-3 border-line border-t pt-6 text-sm">
          <LockIcon size={18} className="shrink-0 text-ink-3" />
          <p className="mr-auto text-ink-2">
            <strong className="block font-semibold text-ink">Direct payments secured by Stripe.</strong>
            Card details are never stored by Plovrin.
          </p>
          <span role="img" aria-label="Stripe" className="font-semibold text-ink-3 text-xl tracking-tighter">
            stripe
          </span>
        </div>
      </div>
      {/* The picture leaves its column on the right, but not the window, which would cut through its figures. */}
      <HeroPicture isInView className="w-full max-w-270 lg:w-[calc(100%+max(0px,50vw-36rem))]" />
    </div>
  </section>
);
