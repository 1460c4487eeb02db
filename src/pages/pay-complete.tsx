import { PaymentReturn } from '../site/PaymentReturn';

export const meta = () => [{ title: 'Plovrin — From contract to payment, without the busywork' }];

export default function PayComplete() {
  return <PaymentReturn>This payment was submitted.</PaymentReturn>;
}
