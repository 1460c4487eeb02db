/*
 * Draws the upper part of the sample invoice: the sender with logo and address, the invoice number
 * and date, and the two parties below. Optional pieces follow flags in the draft: hiding one
 * patches its flag to false, and a button in its place patches it back to true. The only state
 * kept here is the address of a logo that failed to load. Colours come from the CSS variables of
 * the surrounding paper, which the bold band overrides for everything inside it.
 */
import { type ReactNode, useState } from 'react';
import { IconButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { XIcon } from '../../kit/icons';
import { PlovrinLogo } from '../../kit/PlovrinLogo';
import { joinParts } from '../../lib/formats/names';
import { formatInvoiceDateDisplay, INVOICE_DATE_OPTIONS } from '../../state/payment-terms';
import { formatCompanyAddressLines } from '../template-rules';
import { type DraftProps, InvoiceNumberField, ShowPartButton } from './controls';
import { SAMPLE_BILL_TO, SAMPLE_CUSTOMER, SAMPLE_INVOICE_DATE, SAMPLE_SHIP_TO } from './sample-invoice';

/** The bold style's band, which turns all text and fields inside it light. */
const BAND =
  'bg-(--style) pb-6 text-ink [--color-danger:#ffc9c5] [--color-field:#8fa3bd] [--color-ink-2:#d5deea] [--color-ink-3:#d5deea] [--color-ink:#fff] [--color-line:#4b6687] [--color-panel:var(--style)] [--color-press:#4b6687]';
/**
 * The modern border and the bold band both read --style, so the header must stay inside the
 * element that sets it. The other two styles need no class of their own.
 */
const TREATMENTS = { classic: '', minimal: '', modern: 'border-(--style) border-t-4', bold: BAND };

/** The sender on the logo's side, and the number and date on the other. */
export function Header({ senderName, numberingChanged, ...props }: DraftProps & HeaderFacts) {
  const { layoutStyle, logoPosition } = props.draft;
  const isBold = layoutStyle === 'bold';
  // The keys are needed because the two blocks go into an array whose order follows logoPosition.
  // With them React moves the blocks when the side changes, and a remembered logo failure is not
  // lost.
  const sender = <SenderBlock key="sender" {...props} name={senderName} />;
  // Under the bold style the title drops the accent colour, which would vanish on a band of the
  // same colour. The date select also loses its term there.
  const number = (
    <div key="number" className="shrink-0 space-y-2">
      <p className={`font-semibold text-2xl ${isBold ? '' : 'text-(--style)'}`}>Invoice</p>
      <InvoiceNumberField {...props} />
      {numberingChanged && <p className="text-ink-2 text-xs">Applies to future invoices only</p>}
      <DateBasis {...props} term={isBold ? undefined : 'Date'} />
    </div>
  );
  // The class *:last:text-right aligns whichever block comes last, so swapping the order is enough
  // and neither block has to know its side for its text.
  return (
    <div className={`flex justify-between gap-6 px-6 pt-6 *:last:text-right ${TREATMENTS[layoutStyle]}`}>
      {logoPosition === 'right' ? [number, sender] : [sender, number]}
    </div>
  );
}
type HeaderFacts = { senderName: string; numberingChanged: boolean };

/**
 * Each hideable part has exactly one control at a time: the cross while it is shown, the button
 * while it is not. With both shown the button row has no children, and empty:hidden removes it so
 * that it leaves no gap in the column.
 */
function SenderBlock({ draft, onPatch, name }: DraftProps & { name: string }) {
  return (
    <div className={`flex min-w-0 flex-col gap-2 ${draft.logoPosition === 'right' ? 'items-end' : 'items-start'}`}>
      {draft.showLogo && (
        <HideableBlock hideLabel="Hide logo" onHide={() => onPatch({ showLogo: false })}>
          <TemplateLogo url={draft.logoUrl} isOnBand={draft.layoutStyle === 'bold'} />
        </HideableBlock>
      )}
      <p className="font-semibold text-base [overflow-wrap:anywhere]">{name}</p>
      {draft.showCompanyAddress && (
        <HideableBlock hideLabel="Hide address" onHide={() => onPatch({ showCompanyAddress: false })}>
          <CompanyAddressBlock draft={draft} />
        </HideableBlock>
      )}
      <div className="flex gap-1.5 empty:hidden">
        {!draft.showLogo && <ShowPartButton label="Show logo" onClick={() => onPatch({ showLogo: true })} />}
        {!draft.showCompanyAddress && (
          <ShowPartButton label="Show address" onClick={() => onPatch({ showCompanyAddress: true })} />
        )}
      </div>
      {draft.layoutStyle === 'modern' && <span className="h-0.5 w-12 bg-(--style)" />}
    </div>
  );
}

function CompanyAddressBlock({ draft }: Pick<DraftProps, 'draft'>) {
  // The hint replaces the address lines alone. With no address but a phone number, the block shows
  // the hint and the number below it.
  const address = joinParts(formatCompanyAddressLines(draft), '\n') || 'Add address in Settings → Organization';
  return (
    <p className="whitespace-pre-line text-ink-2 text-xs [overflow-wrap:anywhere]">
      {joinParts([address, draft.companyEmail, draft.companyPhone, draft.companyWebsite], '\n')}
    </p>
  );
}

/**
 * On the band the filter first blackens the image and then inverts it, which gives a white logo on
 * the dark ground.
 */
function TemplateLogo({ url, isOnBand }: { url: string; isOnBand: boolean }) {
  // Keeps the failed address and not a plain flag. A flag would go on hiding the image after a new
  // logo is set; a different url no longer matches and is tried at once.
  const [failed, setFailed] = useState('');
  if (!url || url === failed) return <PlovrinLogo size="lg" className={isOnBand ? 'ring-1 ring-white/30' : ''} />;
  return (
    <img
      src={url}
      alt=""
      onError={() => setFailed(url)}
      className={`h-10 max-w-40 object-contain ${isOnBand ? 'brightness-0 invert' : ''}`}
    />
  );
}

type HideableBlockProps = { hideLabel: string; onHide: () => void; children: ReactNode };

/**
 * The cross sits half outside the frame, so the wrapper has to be the positioned parent, and as
 * wide as its content, for the cross to stay on the corner.
 */
const HideableBlock = ({ hideLabel, onHide, children }: HideableBlockProps) => (
  <div className="relative w-fit rounded-md border border-line py-2 pr-4 pl-2.5">
    {children}
    <span className="absolute -top-2.5 -right-2.5 flex">
      <IconButton name={hideLabel} onClick={onHide} className="size-6 rounded-full! border border-line bg-panel">
        <XIcon size={12} />
      </IconButton>
    </span>
  </div>
);

/**
 * Under the bold style this appears twice, in the band and under 'Details'; both edit
 * defaultInvoiceDate and so agree. For 'date_sent' the line below reads 'When sent', as there is
 * no date yet; any other choice shows the formatted sample date.
 */
const DateBasis = ({ draft, onPatch, term }: DraftProps & { term?: string }) => (
  <div>
    <div className="inline-flex items-center gap-2 text-ink-2">
      {term}
      <AppSelect
        size="sm"
        aria-label="Default invoice date"
        options={INVOICE_DATE_OPTIONS}
        value={draft.defaultInvoiceDate}
        onChange={(defaultInvoiceDate) => onPatch({ defaultInvoiceDate })}
      />
    </div>
    <p className="mt-1 text-ink-2 text-xs">
      Shows as {draft.defaultInvoiceDate === 'date_sent' ? 'When sent' : formatInvoiceDateDisplay(SAMPLE_INVOICE_DATE)}
    </p>
  </div>
);

/**
 * The first line is set apart as the name and the rest are joined by line breaks, which pre-line
 * keeps visible: ['A', 'B', 'C'] gives A in medium weight with B and C below. The order of `lines`
 * therefore matters.
 */
const Party = ({ heading, lines: [name, ...rest] }: { heading: string; lines: string[] }) => (
  <div>
    <p className="caps mb-1 text-ink-2">{heading}</p>
    <p className="font-medium">{name}</p>
    <p className="whitespace-pre-line text-ink-2">{rest.join('\n')}</p>
  </div>
);

/**
 * The left column holds the customer with the optional PO. The right one shows the shipping
 * address, except under the bold style, where the labelled date takes its place.
 */
export function Parties(props: DraftProps) {
  const { draft, onPatch } = props;
  return (
    <div className="grid grid-cols-2 gap-6">
      <div className="space-y-3">
        <Party heading="Bill to" lines={[SAMPLE_CUSTOMER, ...SAMPLE_BILL_TO, 'payables@orvik.example']} />
        {draft.showCustomerPo ? (
          <HideableBlock hideLabel="Hide PO" onHide={() => onPatch({ showCustomerPo: false })}>
            <span className="text-ink-2">PO</span> PO-ORVIK-900
          </HideableBlock>
        ) : (
          <ShowPartButton label="Show customer PO" onClick={() => onPatch({ showCustomerPo: true })} />
        )}
      </div>
      {draft.layoutStyle === 'bold' ? (
        <div>
          <p className="caps mb-1 text-ink-2">Details</p>
          <DateBasis {...props} term="Invoice date" />
        </div>
      ) : (
        <Party heading="Ship to" lines={SAMPLE_SHIP_TO} />
      )}
    </div>
  );
}
