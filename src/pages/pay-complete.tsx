import { SITE_TITLE } from '../lib/build-settings';
import { PaymentReturn } from '../site/PaymentReturn';

export const meta = () => [{ title: SITE_TITLE }];

export default function PayComplete() {
  return <PaymentReturn>This payment was submitted.</PaymentReturn>;
}
