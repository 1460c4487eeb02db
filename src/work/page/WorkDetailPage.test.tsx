import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { PLATFORM_SEED } from '../../state/sample/seed';
import type { PlatformWork } from '../../state/work';
import { WorkDetailPage } from './WorkDetailPage';

const work = PLATFORM_SEED.works.find(({ documents }) => documents.length > 0) as PlatformWork;

it('stands on a page without a session or a workspace', async () => {
  Element.prototype.scrollIntoView = vi.fn();
  const onToast = vi.fn();
  const page = (tab: string) => (
    <WorkDetailPage hideBack hideCosts work={work} detailTab={tab} onDetailTab={() => {}} onToast={onToast} />
  );
  const { rerender } = render(page('financials'));
  expect(screen.getByText('No invoices yet.')).toBeDefined();
  expect(screen.queryByText(/^(Projects|Edit|Manage access|Delete|Bills|Payment schedule)$/)).toBeNull();
  expect(document.activeElement).toBe(document.body);

  rerender(page('documents'));
  expect(screen.getByRole('button', { name: 'Send for e-signature' })).toHaveProperty('disabled', true);
  expect(screen.queryByRole('checkbox')).toBeNull();
  expect(screen.queryByLabelText('Upload documents')).toBeNull();
});
