import type { ComponentProps, MouseEvent } from 'react';
import { openNotice } from '../../lib/push/open-notice';

/** A link to a record. It opens within the page: a page load would throw away the message that is half typed. */
export function RecordAnchor({ href, ...link }: Omit<ComponentProps<'a'>, 'href' | 'onClick'> & { href: string }) {
  function follow(event: MouseEvent) {
    if (event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return;
    event.preventDefault();
    openNotice({ url: href });
  }
  return <a href={href} onClick={follow} {...link} />;
}
