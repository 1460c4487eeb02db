import { render, screen } from '@testing-library/react';
import { Suspense } from 'react';
import { expect, it } from 'vitest';
import { late } from './late';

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
