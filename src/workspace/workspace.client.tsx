import { BottomBanners } from '../auth/banners/BottomBanners';
import { GetTheApp } from '../auth/banners/GetTheApp';
import { GoogleReconnectBanner, StripeReconnectBanner } from '../auth/banners/reconnect';
import { MfaBanner } from '../auth/two-step/MfaBanner';
import { ConfirmHost } from '../kit/ConfirmHost';
import { Home } from './Home';

/** The page under /app, with everything that exists once above its screens. */
export default function Workspace() {
  return (
    <div className="md:bg-rail">
      <GetTheApp />
      <Home />
      <BottomBanners>
        <MfaBanner />
        <GoogleReconnectBanner />
        <StripeReconnectBanner />
      </BottomBanners>
      <ConfirmHost />
    </div>
  );
}
