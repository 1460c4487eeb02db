import type { ReactNode } from 'react';
import { buttonClass } from '../../kit/Button';
import { negotiateDownloadUrl } from './review-link-api';

export const EditorUnavailableNotice = ({ token }: { token: string }) => (
  <div className="flex flex-1 flex-col items-center justify-center gap-3 p-6 text-center">
    <p className="text-ink-2">Preview and live edit need the document editor.</p>
    <DownloadLink token={token} className={buttonClass('secondary')}>
      Open current version
    </DownloadLink>
  </div>
);

export const DownloadLink = ({ token, ...link }: { token: string; className: string; children: ReactNode }) => (
  <a href={negotiateDownloadUrl(token)} target="_blank" rel="noreferrer" {...link} />
);
