/*
 * Turns the records that may match a bank notice into labelled options and shows them in one of
 * three ways: a message when there are none, a radio group when the caller takes a choice, or else
 * a summary. The summary names the first option and counts the rest, so the order from
 * `matchCandidatesOf` matters.
 */
import { RadioGroup } from '../../../kit/fields/RadioGroup';
import { joinParts } from '../../../lib/formats/names';
import type { InboxSuggestion } from '../inbox-api';
import { formatDecimal2, matchCandidatesOf } from '../suggestions';

type BankMatchChooserProps = {
  item: InboxSuggestion;
  chosen: number | undefined;
  /** Without `onChoose`, only the likeliest record is named. */
  onChoose?: (id: number) => void;
};

/** The open bill or invoice that a notice from the bank is about. */
export function BankMatchChooser({ item, chosen, onChoose }: BankMatchChooserProps) {
  // Any direction other than "out", a missing one included, is treated as an invoice.
  const [noun, unnumbered] = item.proposed.direction === 'out' ? ['bill', 'Bill'] : ['invoice', 'Invoice'];
  const options = matchCandidatesOf(item).map(({ id, number, company_name, balance, reasons }) => ({
    value: String(id),
    label: joinParts([number || unnumbered, company_name, `${formatDecimal2(balance)} open`]),
    hint: joinParts(reasons),
  }));
  const [first, ...others] = options;
  if (!first) {
    return (
      <p className="text-ink-2">
        Nothing open in Plovrin matches this amount. Record it on the {noun} yourself, or dismiss it.
      </p>
    );
  }
  // Radio values are strings, so ids are converted both ways. Without a choice the value is
  // "undefined", which equals no id and selects nothing.
  if (onChoose) {
    return (
      <RadioGroup
        label={`Which ${noun} is it for?`}
        options={options}
        value={String(chosen)}
        onChange={(id) => onChoose(Number(id))}
      />
    );
  }
  return (
    <fieldset className="min-w-0 text-ink-3 text-xs">
      <legend className="mb-1.5 font-medium text-ink">Likely {noun}</legend>
      <p className="text-ink text-sm">{first.label}</p>
      <p>{first.hint}</p>
      {others.length > 0 && (
        <p className="mt-1.5">{`${others.length} other possible match${others.length > 1 ? 'es' : ''}`}</p>
      )}
    </fieldset>
  );
}
