/*
 * Checks when the code of a `late` component is loaded and shown. The first test sets a component
 * fetched ahead beside one that loads on showing; the second follows a failed load through an
 * error boundary and a retry.
 */
import { render, screen } from '@testing-library/react';
import { Component, type ReactNode, Suspense } from 'react';
import { expect, it, vi } from 'vitest';
import { forgetFailures, late } from './late';

it('shows at once what was fetched ahead, and anything else after a moment', async () => {
  const Ahead = late(async () => () => <p>Ahead</p>);
  const Later = late(async () => ({ name }: { name: string }) => <p>{name}</p>);
  await Ahead.fetch();
  render(
    <>
      <Suspense>
        <Ahead />
      </Suspense>
      <Suspense fallback="Loading…">
        <Later name="Later" />
      </Suspense>
    </>,
  );
  expect(screen.getByText('Ahead')).toBeTruthy();
  expect(screen.getByText('Loading…')).toBeTruthy();
  expect(await screen.findByText('Later')).toBeTruthy();
});

/**
 * Stays broken once it has caught an error, so a retry needs a newly mounted one.
 */
class Boundary extends Component<{ children: ReactNode }> {
  override state = { isBroken: false };
  static getDerivedStateFromError = () => ({ isBroken: true });
  override render() {
    return this.state.isBroken ? <p>Broken</p> : this.props.children;
  }
}

it('is fetched again once its failure is forgotten, and not before', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Only the first call fails; later ones bring the component.
  const load = vi.fn(async () => () => <p>There</p>).mockRejectedValueOnce(new TypeError('Offline'));
  const Screen = late(load);
  const show = () =>
    render(
      <Boundary>
        <Suspense>
          <Screen />
        </Suspense>
      </Boundary>,
    );
  const { unmount } = show();
  await screen.findByText('Broken');
  expect(load).toHaveBeenCalledOnce();
  unmount();
  // Without this, the cached failure would break the second showing too, with no new call to
  // `load`.
  forgetFailures();
  show();
  await screen.findByText('There');
  vi.restoreAllMocks();
});
