/*
 * Composes a push notice in two steps: a preview asks the server how many people and devices the
 * audience has, and only the box with that answer offers to send. AudienceFields edits the choice,
 * from which the audience of both requests is built, while title, message and link are held
 * separately. The preview is bound to the choice it counted, so a new audience needs a new
 * preview, but the text can still be edited beside it. A finished send shows its result, closes
 * the box and tells the parent.
 */
import { type ChangeEvent, type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Checkbox, FormError, TextArea, TextField } from '../../kit/fields/Field';
import { takeFocus } from '../../kit/focus';
import { Note } from '../../kit/Note';
import { Surface } from '../../kit/Surface';
import { useSaving } from '../../kit/use-saving';
import { useUnsaved } from '../../kit/use-unsaved';
import { BRAND_NAME } from '../../lib/build-settings';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { AudienceFields } from './AudienceFields';
import { type PushPreview, type PushResult, previewPush, sendPush } from './push-api';
import {
  type AudienceChoice,
  buildAudience,
  describeDevices,
  describeResult,
  isPageOfSite,
  UPDATE_LINK,
} from './push-notice';

/**
 * The empty e-mail makes the audience incomplete, so Preview stays disabled until an address is
 * typed or another target is picked.
 */
const FIRST_CHOICE: AudienceChoice = {
  target: 'user',
  email: '',
  organization: null,
  platforms: ['ios', 'android', 'browser'],
};
/**
 * Both the field and its counter measure in UTF-16 units, so they agree, and an emoji such as 😀
 * counts as 2. The raw text is counted, before the trimming.
 */
const LIMITS = { title: 80, body: 240 };

export function PushForm({ getToken, onSent }: { getToken: TokenGetter; onSent: () => void }) {
  const [choice, setChoice] = useState(FIRST_CHOICE);
  const [text, setText] = useState({ title: '', body: '' });
  const [link, setLink] = useState('');
  const [withBell, setWithBell] = useState(false);
  // Holds the choice object along with its counts, because the two are later compared by identity.
  const [counting, setCounting] = useState<{ of: AudienceChoice; preview: PushPreview } | null>(null);
  const [result, setResult] = useState<PushResult | null>(null);
  const { busy, error, setError, save } = useSaving();
  const previewButton = useRef<HTMLButtonElement>(null);
  // Only the title and the message count as unsaved work, not the link or the audience. The text
  // stays in the form after a send, so the result is what marks it as done; the next change to
  // text or audience clears the result and makes it unsaved again.
  useUnsaved(!busy && !result && text.title + text.body !== '');

  // A preview counts only for the choice it was asked for, also when that choice changed before the answer came.
  const preview = counting?.of === choice ? counting.preview : null;
  // Null while the audience is incomplete, which disables the buttons and makes count and send do
  // nothing.
  const audience = buildAudience(choice);
  // Text is trimmed only here, so the fields keep what was typed. A blank link is sent as null,
  // which means no link and not a wrong one.
  const notice = { title: text.title.trim(), body: text.body.trim(), url: link.trim() || null, with_bell: withBell };
  const isLinkWrong = notice.url !== null && !isPageOfSite(notice.url);
  // The tick is derived from the link and has no state of its own. Typing the update link by hand
  // therefore also ticks the box and locks the field, and unticking empties the link.
  const isUpdate = notice.url === UPDATE_LINK;
  const isReady = audience !== null && notice.title !== '' && notice.body !== '' && !isLinkWrong;

  function changeAudience(changes: Partial<AudienceChoice>) {
    // Every change makes a new object, and that is what hides an existing preview. Unticking
    // Android and ticking it again gives a third object, so the old counts do not come back.
    // Changing the choice in place would leave outdated counts on show.
    setChoice({ ...choice, ...changes });
    // The last result and error belong to the previous audience.
    setResult(null);
    setError(null);
  }
  // Builds the shared props of the title and the message. The names come from LIMITS, so its keys
  // must match those of the text state.
  const textField = (name: keyof typeof LIMITS) => ({
    value: text[name],
    maxLength: LIMITS[name],
    hint: `${text[name].length}/${LIMITS[name]}`,
    onChange(event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) {
      setText({ ...text, [name]: event.target.value });
      // The result on show described the earlier text.
      setResult(null);
    },
  });
  // When the request fails, setCounting is not reached, so no box with a send button opens.
  const count = () =>
    audience &&
    save(async () => {
      setResult(null);
      setCounting({ of: choice, preview: await previewPush(audience, getToken) });
    });
  function cancel() {
    // The Preview button is not in the page while the box is, so it has to be rendered before it
    // can take the focus.
    flushSync(() => setCounting(null));
    previewButton.current?.focus();
  }
  // Uses the audience of the current choice, which is also the one counted, since the button
  // exists only beside a matching preview.
  const send = () =>
    audience &&
    save(async () => {
      // These steps run only after the server has answered. A rejected request leaves the box open
      // for another try and does not call onSent, but an answer with the status "failed" counts as
      // an answer: it closes the box and reloads the history.
      setResult(await sendPush(audience, notice, getToken));
      setCounting(null);
      onSent();
    });

  return (
    <Surface className="grid grid-cols-1 gap-4 p-4">
      <AudienceFields choice={choice} onChange={changeAudience} getToken={getToken} />
      <TextField label="Title" {...textField('title')} />
      <TextArea label="Message" rows={3} {...textField('body')} />
      <TextField
        label="Link (optional)"
        placeholder="/app"
        hint={`A page on ${BRAND_NAME}, such as /app/money. Tapping the notification opens it.`}
        error={isLinkWrong ? `The link must be a page on ${BRAND_NAME}, starting with /` : undefined}
        readOnly={isUpdate}
        className="read-only:bg-sunken"
        value={link}
        onChange={(event) => setLink(event.target.value)}
      />
      <div>
        <Checkbox
          label="Update notice"
          checked={isUpdate}
          onChange={(isTicked) => setLink(isTicked ? UPDATE_LINK : '')}
        />
        <p className="pl-6.5 text-ink-3 text-xs">
          Tapping it opens the app and offers the newest published version (the App Store, or the Android download),
          even to someone who chose Later. Works in app 1.7 and newer; older apps just open. Publish the version under
          App versions first.
        </p>
      </div>
      <Checkbox label="Also add it to their bell" checked={withBell} onChange={setWithBell} />
      <FormError>{error}</FormError>
      {preview ? (
        <PreviewBox preview={preview} withBell={withBell}>
          <PrimaryButton busy={busy} disabled={!isReady} onClick={send}>
            {busy ? 'Sending…' : 'Send now'}
          </PrimaryButton>
          <SecondaryButton disabled={busy} onClick={cancel}>
            Cancel
          </SecondaryButton>
        </PreviewBox>
      ) : (
        <PrimaryButton
          ref={previewButton}
          busy={busy}
          disabled={!isReady}
          onClick={count}
          className="justify-self-start"
        >
          {busy ? 'Checking…' : 'Preview'}
        </PrimaryButton>
      )}
      {result && (
        // The result takes the focus of "Send now", which is gone.
        <div ref={takeFocus} tabIndex={-1} className="outline-none">
          <Note tone={result.status === 'sent' ? 'success' : 'warning'}>{describeResult(result)}</Note>
        </div>
      )}
    </Surface>
  );
}

/**
 * The buttons come in as children, so the box only words the counts and the form keeps control of
 * sending.
 */
type PreviewBoxProps = { preview: PushPreview; withBell: boolean; children: ReactNode };

/** The box takes the focus of the button that it replaces. Its own button doesn't: a second Enter would send. */
const PreviewBox = ({ preview, withBell, children }: PreviewBoxProps) => (
  <section
    ref={takeFocus}
    tabIndex={-1}
    aria-label="Preview"
    className="grid gap-1 rounded-md bg-accent-soft/60 p-4 text-ink-2 outline-none"
  >
    <p className="font-semibold text-base text-ink">
      Send to {describeDevices(preview.devices)} of {pluralize(preview.recipients, 'person', 'people')}
      {withBell && ', and add it to their bell'}?
    </p>
    {preview.opted_out > 0 && (
      <p>{pluralize(preview.opted_out, 'person', 'people')} turned product announcements off and will be skipped.</p>
    )}
    {preview.without_device > 0 && (
      <p>{pluralize(preview.without_device, 'person has', 'people have')} no device on the chosen platforms.</p>
    )}
    {!preview.real && <p>Test mode: pushes go to the test outbox, not to real devices.</p>}
    <div className="mt-2 flex gap-2">{children}</div>
  </section>
);
