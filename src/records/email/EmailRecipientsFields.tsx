/*
 * Draws controlled inputs for the recipients of an e-mail and keeps no state of its own. Each edit
 * goes straight to the caller's callbacks as raw text, and the new value comes back through the
 * props. One shared hint describes both address fields, and suggestions are attached to To through
 * a native datalist.
 */
import { type ReactNode, useId } from 'react';
import { Checkbox, TextField } from '../../kit/fields/Field';
import { MULTI_EMAIL_HINT } from '../../lib/formats/email-list';

export type RecipientSuggestion = { email: string; name: string };

type EmailRecipientsFieldsProps = {
  /** The recipients as typed; `parseEmailList` splits them. */
  to?: string;
  /**
   * To is shown only if both this and `to` are given. An empty string counts as given, because the
   * check is against undefined.
   */
  onTo?: (to: string) => void;
  toPlaceholder?: string;
  /** The id of the suggestion list, which must be unique on the page. */
  toListId?: string;
  toOptions?: readonly RecipientSuggestion[];
  /** Content shown below the To field. */
  toExtra?: ReactNode;
  cc: string;
  onCc: (cc: string) => void;
  ccPlaceholder?: string;
  /**
   * Shown and changed only together with Cc. Without `selfEmail` the checkbox is disabled but
   * still displays this value.
   */
  copySelf: boolean;
  onCopySelf: (copySelf: boolean) => void;
  /** The signed-in user's own address. */
  selfEmail?: string;
  showTo?: boolean;
  showCc?: boolean;
  inputClassName?: string;
};

/** The To, Cc and copy-to-self fields of an e-mail form. */
export function EmailRecipientsFields({
  to,
  onTo,
  toPlaceholder = 'ana@company.com, ben@company.com',
  toListId,
  toOptions,
  toExtra,
  cc,
  onCc,
  ccPlaceholder = 'office@company.com, books@company.com',
  copySelf,
  onCopySelf,
  selfEmail = '',
  showTo = true,
  showCc = true,
  inputClassName,
}: EmailRecipientsFieldsProps) {
  const hintId = useId();
  if (!showTo && !showCc) return null;
  // Suggestions need both the id and the options, because the input's `list` and the datalist must
  // carry the same id. An empty array still renders an empty datalist.
  const suggestions = toListId && toOptions ? { id: toListId, people: toOptions } : null;
  const field = {
    className: inputClassName,
    inputMode: 'email',
    autoCapitalize: 'none',
    spellCheck: false,
    'aria-describedby': hintId,
  } as const;
  // Rendered exactly once, beside the checkbox or alone when Cc is hidden, since both fields point
  // to its id.
  const hint = (
    <p id={hintId} className="text-ink-3 text-xs">
      {MULTI_EMAIL_HINT}
    </p>
  );

  return (
    <div className="space-y-3">
      {showTo && to !== undefined && onTo && (
        <div>
          <TextField
            {...field}
            label="To"
            placeholder={toPlaceholder}
            list={suggestions?.id}
            value={to}
            onChange={(event) => onTo(event.target.value)}
          />
          {suggestions && (
            <datalist id={suggestions.id}>
              {suggestions.people.map(({ email, name }, index) => (
                <option key={index} value={email} label={name} />
              ))}
            </datalist>
          )}
          {toExtra}
        </div>
      )}
      {showCc ? (
        <>
          <TextField
            {...field}
            label="Cc"
            placeholder={ccPlaceholder}
            value={cc}
            onChange={(event) => onCc(event.target.value)}
          />
          <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-1">
            <Checkbox
              label={selfEmail ? `Copy myself (${selfEmail})` : 'Copy myself'}
              checked={copySelf}
              disabled={!selfEmail}
              onChange={onCopySelf}
            />
            {hint}
          </div>
        </>
      ) : (
        hint
      )}
    </div>
  );
}
