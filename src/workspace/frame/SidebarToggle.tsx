import type { ComponentProps } from 'react';
import { flushSync } from 'react-dom';
import { IconButton } from '../../kit/Button';
import { toggleSidebar } from '../device';
import { useHandle } from '../workspace';

const MARK = 'data-sidebar-toggle';

/** Hides or shows the sidebar. The pressed button disappears, so the focus moves to the opposite toggle. */
export function SidebarToggle(button: ComponentProps<typeof IconButton>) {
  const w = useHandle();
  const toggle = () => {
    flushSync(() => toggleSidebar(w));
    document.querySelector<HTMLElement>(`[${MARK}]`)?.focus();
  };
  return <IconButton {...{ [MARK]: true }} {...button} onClick={toggle} />;
}
