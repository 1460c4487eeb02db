/*
 * Shows one campaign as rich text, HTML source, preview or delivery report. The text, the open tab
 * and the error live in `campaign`, so the editor and the HTML tab change the same body and
 * neither holds a copy to bring in line. The preview is made from the current text, saved or not,
 * and falls back to the plain body when it fails.
 */
import { SecondaryButton } from '../../kit/Button';
import { SandboxFrame } from '../../kit/SandboxFrame';
import { Surface } from '../../kit/Surface';
import { EmptyState, LoadingState } from '../../kit/states';
import { type Tab, Tabs } from '../../kit/Tabs';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { previewNewsletterIssue } from '../../newsletter/newsletter-api';
import { isFullEmailDocument, isTextEditable, textOf } from './campaign';
import { Delivery } from './Delivery';
import { RichHtmlEditor } from './RichHtmlEditor';
import type { Campaign, CampaignTab } from './use-campaign';

export function CampaignTabs({ campaign, getToken }: { campaign: Campaign; getToken: TokenGetter }) {
  const { issue, recipients, text, setBody, tab, setTab, setError } = campaign;
  const body = text.html_body;
  // Locks both ways of editing the body. The preview stays available.
  const isLocked = !isTextEditable(issue);
  // A campaign that a colleague has locked shows another text, so it needs another preview.
  const preview = useLoad(
    tab === 'preview' ? () => previewNewsletterIssue(issue.id, getToken, textOf(text)) : null,
    [isLocked],
    { onFailed: setError },
  );
  // Without recipients, loaded or not, the tab reads "Delivery". With 12 it reads "Delivery (12)".
  const rows = recipients.value?.length;
  const tabs: Tab<CampaignTab>[] = [
    { id: 'editor', label: 'Editor' },
    { id: 'html', label: 'HTML' },
    { id: 'preview', label: 'Preview' },
  ];
  // A draft has nothing to report on yet, so the tab is added for the other statuses only.
  if (issue.status !== 'draft') tabs.push({ id: 'delivery', label: rows ? `Delivery (${rows})` : 'Delivery' });
  // The preview's load depends on `isLocked` alone, so typing doesn't trigger it. Opening the tab
  // has to ask for a reload, or the preview could show the text of an earlier visit.
  function choose(next: CampaignTab) {
    setTab(next);
    if (next !== 'preview') return;
    // Preview failures go to the campaign's shared error, so an old one is cleared before the new
    // attempt.
    setError(null);
    preview.reload();
  }

  return (
    <Surface className="overflow-hidden">
      <Tabs label="Campaign" tabs={tabs} active={tab} onTab={choose} />
      {tab === 'editor' &&
        (isFullEmailDocument(body) ? (
          <div className="p-4">
            <EmptyState
              title="Email HTML campaign"
              detail="This issue is a full email document. Edit it in the HTML tab so layout, heading, and footer styles stay intact — the rich editor would flatten them."
              action={<SecondaryButton onClick={() => setTab('html')}>Open HTML tab</SecondaryButton>}
            />
          </div>
        ) : (
          <RichHtmlEditor html={body} onChange={setBody} editable={!isLocked} />
        ))}
      {tab === 'html' && (
        <textarea
          aria-label="HTML"
          rows={18}
          spellCheck={false}
          value={body}
          disabled={isLocked}
          onChange={(event) => setBody(event.target.value)}
          className="block w-full rounded-b-lg p-4 font-mono text-xs -outline-offset-2 disabled:bg-sunken disabled:text-ink-3"
        />
      )}
      {tab === 'preview' && (
        <div className="h-140">
          {preview.loading ? (
            <LoadingState label="Loading…" />
          ) : (
            <SandboxFrame
              title="Newsletter preview"
              html={(!preview.error && preview.value?.html_body) || body}
              className="h-full"
            />
          )}
        </div>
      )}
      {tab === 'delivery' && <Delivery recipients={recipients} isSending={issue.status === 'sending'} />}
    </Surface>
  );
}
