import { useState } from 'react';
import { useUnsaved } from '../../kit/use-unsaved';
import type { TokenGetter } from '../../lib/requests/api';
import { changedSinceOpened, looksSame, saveOver } from '../../lib/requests/same-record';
import { type NewsletterIssue, patchNewsletterIssue } from '../../newsletter/newsletter-api';
import { contentOf, isTextEditable, textOf } from './campaign';

type CampaignTextInputs = {
  issue: NewsletterIssue;
  /** Whether the open tab shows the text. */
  isOnScreen: boolean;
  busy: boolean;
  getToken: TokenGetter;
  read: () => Promise<NewsletterIssue>;
  onSaved: (saved: NewsletterIssue) => void;
  /** Called in place of a save that must wait, because the person has not seen what would be stored or mailed. */
  onUnseen: (now: NewsletterIssue) => void;
};

/** The subject and the body of a campaign. Until they are edited here, they are the record's. */
export function useCampaignText(inputs: CampaignTextInputs) {
  const { issue, isOnScreen, busy, getToken, read, onSaved, onUnseen } = inputs;
  const [typedSubject, setSubject] = useState<string>();
  const [typedBody, setBody] = useState<string>();
  const storedText = textOf(issue);
  const typed = { subject: typedSubject ?? storedText.subject, html_body: typedBody ?? storedText.html_body };
  const isChanged = !looksSame(typed, storedText);
  useUnsaved(!busy && isChanged);
  // A colleague may have scheduled the campaign during an edit. What was typed waits until the text is open again.
  const isTextOpen = isTextEditable(issue);
  const text = isTextOpen ? typed : storedText;
  /** Whether the person must see what has waited before it is mailed: it may end in half a sentence. */
  const [mustBeSeen, setMustBeSeen] = useState(false);
  const isWaiting = isChanged && !isTextOpen;
  const isSeen = isTextOpen && isOnScreen;
  if (isWaiting && !mustBeSeen) setMustBeSeen(true);
  if (mustBeSeen && (isSeen || !isChanged)) setMustBeSeen(false);

  /** Stores what was typed here, if anything. With `isMailing`, what goes out must be what is on the screen. */
  async function storeText({ isMailing = false } = {}) {
    if (isMailing && isTextOpen && mustBeSeen) {
      onUnseen(await read());
      throw new Error('This text has unsaved changes. Check them, then send it.');
    }
    const onScreen = { ...issue, ...text };
    const saved = await saveOver({
      shown: issue,
      typed: onScreen,
      read,
      async send(merged, stored) {
        if (isMailing && !looksSame(contentOf(merged), contentOf(onScreen))) {
          onUnseen(stored);
          throw changedSinceOpened('This campaign');
        }
        if (looksSame(merged, stored)) return stored;
        return { ...merged, ...(await patchNewsletterIssue(issue.id, textOf(merged), getToken)) };
      },
      show: (_, stored) => onUnseen(stored),
      what: 'this campaign',
    });
    onSaved(saved);
    if (isTextOpen) {
      setSubject((now) => (now === typedSubject ? undefined : now));
      setBody((now) => (now === typedBody ? undefined : now));
    }
    return saved;
  }

  return { text, isTextOpen, setSubject, setBody, storeText };
}
