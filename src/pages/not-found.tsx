import { Link } from 'react-router';
import { Sheet, SheetTitle } from '../auth/Sheet';
import { buttonClass } from '../kit/Button';

export const meta = () => [{ title: 'Page not found · Plovrin' }, { name: 'robots', content: 'noindex' }];

export default function NotFound() {
  return (
    <Sheet home="/">
      <SheetTitle title="Page not found">
        There is nothing at this address. The link may be old or incomplete.
      </SheetTitle>
      <Link to="/" className={buttonClass('secondary', 'lg', 'mt-6')}>
        Go to the front page
      </Link>
    </Sheet>
  );
}
