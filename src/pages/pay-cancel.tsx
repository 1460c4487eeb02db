import { PaymentReturn } from '../site/PaymentReturn';

export const meta = () => [{ title: 'Plovrin — From contract to payment, without the busywork' }];

export default function PayCancel() {
  return <PaymentReturn>This payment was canceled. The invoice is still open.</PaymentReturn>;
}
