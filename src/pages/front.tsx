import { Link } from 'react-router';
import { Sheet, SheetTitle } from '../auth/Sheet';
import { buttonClass } from '../kit/Button';
import { BRAND_NAME, BRAND_TAGLINE, isMobileBuild } from '../lib/build-settings';
import { MobileStart } from '../site-frame/MobileStart';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: BRAND_NAME }, { name: 'description', content: BRAND_TAGLINE }];

/** The site's landing page. The phone app skips it and opens the workspace. */
export default function Front() {
  if (isMobileBuild) return <MobileStart />;
  return (
    <Sheet>
      <SheetTitle title={BRAND_TAGLINE} />
      <Link to="/login/" className={buttonClass('primary', 'lg', 'mt-6')}>
        Sign in
      </Link>
    </Sheet>
  );
}
