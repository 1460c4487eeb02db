/*
 * Fetches the mail behind a suggestion and shows its subject, sender, date, files and body. An
 * HTML body goes through `emailDocument` into a sandboxed frame, and the plain text is used only
 * when there is no HTML. Both bodies start with the earlier messages hidden and share one toggle
 * component, but each keeps its own state. Until the mail has arrived, a loading or error message
 * takes the place of the whole view.
 */
import { useState } from 'react';
import { subjectText } from '../../../connections/gmail/mail-labels';
import { LinkButton } from '../../../kit/Button';
import { FormError } from '../../../kit/fields/Field';
import { SandboxFrame } from '../../../kit/SandboxFrame';
import { LoadingState } from '../../../kit/states';
import { useLoad } from '../../../kit/use-load';
import { formatDateTime } from '../../../lib/formats/dates';
import { joinParts } from '../../../lib/formats/names';
import type { TokenGetter } from '../../../lib/requests/api';
import { getSuggestionEmail } from '../inbox-api';
import { Attachments } from './Attachments';
import { emailDocument, FORWARD_SUBJECT_PATTERN, fitFrame, QUOTED_REPLY_PATTERN } from './email-html';
import { splitEmailText } from './email-text';

/** The mail that a suggestion came from. */
export function EmailView({ suggestionId, getToken }: { suggestionId: number; getToken: TokenGetter }) {
  const {
    value: email,
    error,
    reload,
  } = useLoad(() => getSuggestionEmail(suggestionId, getToken), [suggestionId, getToken]);
  // Checked before the missing mail, so that a failed load offers a retry and does not look as if
  // it were still loading.
  if (error) {
    return (
      <FormError>
        {error} <LinkButton onClick={reload}>Try again</LinkButton>
      </FormError>
    );
  }
  if (!email) return <LoadingState label="Opening the email from Gmail…" />;
  // Parts marked as inline are left out of the list, so a mail that has nothing else shows no
  // attachment section.
  const files = email.attachments.filter(({ inline }) => !inline);
  return (
    <div className="space-y-4">
      <div className="[overflow-wrap:anywhere]">
        <h3 className="font-semibold text-lg">{subjectText(email.subject)}</h3>
        <p className="mt-1 text-ink-2 text-xs">{joinParts([email.sender, formatDateTime(email.received_at)])}</p>
      </div>
      {files.length > 0 && <Attachments suggestionId={suggestionId} files={files} getToken={getToken} />}
      {email.html ? (
        <EmailHtmlFrame html={email.html} forward={FORWARD_SUBJECT_PATTERN.test(email.subject)} />
      ) : (
        <EmailTextView text={email.text} />
      )}
    </div>
  );
}

/**
 * Holds no state of its own: it reports the opposite of what it was given, and the owner decides.
 */
const EarlierToggle = ({ isShown, onChange }: { isShown: boolean; onChange: (isShown: boolean) => void }) => (
  <LinkButton className="min-h-6 text-xs" onClick={() => onChange(!isShown)}>
    {isShown ? 'Hide earlier messages' : 'Show earlier messages'}
  </LinkButton>
);

/**
 * The toggle does not reach into the frame. It builds the whole document again with or without the
 * hiding rule, and `fitFrame` then measures the new one. Until that has run, the frame keeps the
 * height from its class.
 */
function EmailHtmlFrame({ html, forward }: { html: string; forward: boolean }) {
  const [showsEarlier, setShowsEarlier] = useState(false);
  return (
    <div>
      <div className="rounded-lg border border-line bg-paper p-4">
        <SandboxFrame
          // A new document in the same frame would add a step to the browser's history.
          key={String(showsEarlier)}
          title="Email"
          opensLinks
          html={emailDocument(html, { forward, showsEarlier })}
          onLoad={fitFrame}
          className="scheme-light h-64"
        />
      </div>
      <div className="mt-2 flex flex-wrap items-center justify-between gap-x-3">
        <p className="text-ink-3 text-xs">Pictures from the web are not loaded.</p>
        {QUOTED_REPLY_PATTERN.test(html) && <EarlierToggle isShown={showsEarlier} onChange={setShowsEarlier} />}
      </div>
    </div>
  );
}

function EmailTextView({ text }: { text: string }) {
  const [showsEarlier, setShowsEarlier] = useState(false);
  // "Thanks!", "On Monday Sales wrote:" and "> Hello" on three lines give "Thanks!" as `main` and
  // the other two, without the mark, as `earlier`. A mail that starts with a quote has an empty
  // `main`, so the placeholder stands above the toggle.
  const { main, earlier } = splitEmailText(text);
  return (
    <div className="space-y-3 whitespace-pre-wrap rounded-lg border border-line bg-panel p-4 text-base [overflow-wrap:anywhere]">
      <p>{main || '(This email has no text.)'}</p>
      {earlier && <EarlierToggle isShown={showsEarlier} onChange={setShowsEarlier} />}
      {showsEarlier && <blockquote className="border-edge border-l-2 pl-3 text-ink-2">{earlier}</blockquote>}
    </div>
  );
}
