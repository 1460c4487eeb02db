import type { ComponentProps } from 'react';
import { flushSync } from 'react-dom';
import { IconButton } from '../../kit/Button';
import { toggleSidebar } from '../device';
import { useHandle } from '../workspace';

const MARK = 'data-sidebar-toggle';

/** Hides or shows the sidebar. Either way the button goes with it, so the focus moves on to the other one. */
export function SidebarToggle(button: ComponentProps<typeof IconButton>) {
  const w = useHandle();
  const toggle = () => {
    flushSync(() => toggleSidebar(w));
    document.querySelector<HTMLElement>(`[${MARK}]`)?.focus();
  };
  return <IconButton {...{ [MARK]: true }} {...button} onClick={toggle} />;
}
