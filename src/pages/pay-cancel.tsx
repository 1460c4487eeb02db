import { SITE_TITLE } from '../lib/build-settings';
import { PaymentReturn } from '../site/PaymentReturn';

export const meta = () => [{ title: SITE_TITLE }];

export default function PayCancel() {
  return <PaymentReturn>This payment was canceled. The invoice is still open.</PaymentReturn>;
}
