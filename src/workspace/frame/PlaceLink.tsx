import type { ComponentProps, MouseEvent } from 'react';
import { addressOf, go } from '../place/go';
import type { Step } from '../place/steps';
import type { State } from '../state';
import { useHandle, useWorkspace } from '../workspace';

type PlaceLinkProps = Omit<ComponentProps<'a'>, 'href' | 'onClick'> & { to: Step | ((state: State) => Step) };

const stepOf = (to: PlaceLinkProps['to'], state: State) => (typeof to === 'function' ? to(state) : to);

/** A link to another place in the workspace. It has a real `href`, so it can be opened in a new tab. */
export function PlaceLink({ to, ...link }: PlaceLinkProps) {
  const w = useHandle();
  const href = useWorkspace((state) =>
    addressOf({ ...state.place, ...stepOf(to, state) }, new URL('/app', window.location.origin)),
  );
  const follow = (event: MouseEvent<HTMLAnchorElement>) => {
    if (event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return;
    event.preventDefault();
    go(w, stepOf(to, w.getState()));
  };
  return <a href={href} onClick={follow} {...link} />;
}
