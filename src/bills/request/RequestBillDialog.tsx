/*
 * Collects what is needed to ask a vendor for a bill, or to log one oneself, and carries it out.
 * Both ways share the vendor choice and the submit step, which confirms a new vendor's name first.
 * Asking creates the request, swaps the form for a dialog with the link and then attaches the seed
 * files; logging attaches the files and opens the bill page. One attempt object lives as long as
 * the dialog, so that a repeated press continues from what already succeeded. Saving errors appear
 * in whichever dialog is showing.
 */
import { useRef, useState } from 'react';
import { MAX_BILL_FILES, READABLE_BILL_FILES } from '../../bill-link/bill-files';
import { HIDDEN_COMPANIES } from '../../companies/company-rules';
import { confirmCompany } from '../../companies/confirm-company';
import { type NamedCompany, withDistinctNames } from '../../companies/distinct-names';
import { FileButton } from '../../files/FileButton';
import { FileRow, FileRows } from '../../files/FileRow';
import { GhostButton } from '../../kit/Button';
import { Checkbox, FormError, TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { useLoad } from '../../kit/use-load';
import { useIsMounted, useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { liveId, liveNumberOrNull } from '../../state/ids';
import { listWorks } from '../../work/work-list';
import { type CreatedBillRequest, createBillRequest, linkOfRequest } from '../bill-request-api';
import { plainEmail } from '../bill-rules';
import { openBillLink } from '../bill-screen';
import { createBillAttempt } from './bill-attempt';
import { RequestedLinkDialog } from './RequestedLinkDialog';

/**
 * Shares one field with real vendor ids, so it must never equal one of them. Test for it before
 * turning the value into a number.
 */
const NEW_VENDOR_OPTION = '__new__';

type BillVendor = NamedCompany & {
  id: string;
  /** The addresses of its contacts. The first one gets the link. */
  emails: string[];
};

type RequestBillDialogProps = {
  /** The person logs the bill themselves, instead of asking the vendor for it. */
  own?: boolean;
  workId?: string;
  /**
   * Preselects the vendor and fills in their first address.
   */
  vendorId?: string;
  vendors: BillVendor[];
  /** Whether the person's role hides all vendors. */
  hidesVendors?: boolean;
  mayAddVendor: boolean;
  works: { id: string; name: string }[];
  /** Files that are attached to the bill from the start. */
  seedFiles?: File[];
  getToken: TokenGetter;
  onClose: () => void;
  /**
   * Called once the files are attached: before the bill page opens when logging, and while the
   * link dialog shows when asking.
   */
  onSent: () => void;
  onVendorCreated: () => void;
};

/** The vendor with this address, if there is just one. */
function vendorWithEmail(vendors: BillVendor[], typed: string) {
  const wanted = plainEmail(typed);
  const found = vendors.filter(({ emails }) => emails.some((email) => plainEmail(email) === wanted));
  // An address held by two vendors gives two matches and therefore undefined, since picking either
  // could file the bill under the wrong one.
  return found.length === 1 ? found[0] : undefined;
}

/**
 * The file count matters only when asking: 0 gives the general text, 1 says "your file", 3 says "3
 * files".
 */
function introduction(own: boolean, seedCount: number) {
  if (own) {
    return 'Attach an invoice if you have one — we fill the lines from it. Or continue blank and enter them by hand. It lands under Bills for approval; nothing is paid until Finance clicks Pay.';
  }
  return seedCount > 0
    ? `The vendor gets a link with ${seedCount === 1 ? 'your file' : `${seedCount} files`} already attached. They confirm the invoice and add a bank account.`
    : 'The vendor gets a link, enters their invoice, and adds a bank account. It shows up here under Bills for approval. Nothing is paid until you click Pay.';
}

/** Asks a vendor for a bill, or starts one that the person finishes on the bill page. */
export function RequestBillDialog(props: RequestBillDialogProps) {
  const { own = false, vendors, mayAddVendor, seedFiles = [], getToken, onClose, onSent, onVendorCreated } = props;
  // Gives undefined for an unknown id, for the new-vendor option and for a vendor without
  // addresses. Callers supply their own fallback.
  const emailOf = (id?: string) => vendors.find((one) => one.id === id)?.emails[0];
  const [chosenVendor, setChosenVendor] = useState(props.vendorId ?? '');
  const [email, setEmail] = useState(emailOf(props.vendorId) ?? '');
  const [newName, setNewName] = useState('');
  // Set only once a new vendor exists. It drives the hint that explains why the name is taken if a
  // later step fails.
  const [createdName, setCreatedName] = useState('');
  // Remembers the name that was last agreed to. It is a ref because nothing drawn depends on it.
  const confirmedName = useRef('');
  const [purpose, setPurpose] = useState('');
  const [work, setWork] = useState(props.workId ?? '');
  const [invite, setInvite] = useState(true);
  const [chosenFiles, setChosenFiles] = useState<File[]>([]);
  const [result, setResult] = useState<CreatedBillRequest>();
  // The initializer runs once per mounted dialog. A new attempt on each render would forget the
  // created vendor and the attached files, and a retry would repeat them.
  const [attempt] = useState(() => createBillAttempt(getToken));
  const { busy, error, setError, save } = useSaving();
  const isOpen = useIsMounted();
  // Logging shows no work field, so nothing is loaded for it. Until a load has delivered, or if it
  // gives nothing, the works from the props are offered.
  const loadedWorks = useLoad(own ? null : () => listWorks(getToken), [getToken]).value;
  const works = loadedWorks?.map(({ id, name }) => ({ id: liveId(id), name })) ?? props.works;
  // An explicit choice wins; otherwise the typed address decides. The derived vendor is not
  // stored, so editing the address can change it or return it to the empty string, which means
  // none.
  const vendor = chosenVendor || vendorWithEmail(vendors, email)?.id || '';
  const isNewVendor = vendor === NEW_VENDOR_OPTION;
  const files = [...seedFiles, ...chosenFiles];

  function chooseVendor(id: string) {
    setChosenVendor(id);
    setError(null);
    // Any address present may belong to another vendor, so a new one starts without it.
    if (id === NEW_VENDOR_OPTION) return setEmail('');
    // Only an address that was typed before any vendor was chosen can be meant for this one.
    const typedBefore = vendor === '' ? email : '';
    // Here vendor is still the value from before this choice, because state setters do not change
    // the current render. The vendor's own address comes first, and || also passes over an empty
    // one.
    setEmail(emailOf(id) || typedBefore);
  }

  async function resolveBillVendor() {
    // A listed vendor's id becomes its number, live-2 giving 2. No vendor gives null, which a
    // request accepts and logging refuses.
    if (!isNewVendor) return liveNumberOrNull(vendor);
    const name = newName.trim();
    // The callback reports the new vendor as soon as it exists, apart from the result, so the hint
    // and the caller's list are right even if a later step throws.
    return attempt.addVendor(name, email.trim(), () => {
      setCreatedName(name);
      onVendorCreated();
    });
  }

  async function logBill() {
    const companyId = await resolveBillVendor();
    // Reached when there are no vendors to choose from, a case in which canSave leaves the button
    // enabled.
    if (companyId === null) return setError('Choose a vendor for this bill.');
    const request = await attempt.ownRequestFor(companyId);
    // Without a token there is nothing to attach to. Otherwise the first 8 files go along, seed
    // files before chosen ones, which are the same ones that InvoiceFiles does not list as left
    // out.
    const attached = request.token ? files.slice(0, MAX_BILL_FILES) : [];
    await attempt.attach(request.token, attached);
    // If the dialog was cancelled meanwhile, the bill page is not opened: the person is doing something else by now.
    if (!isOpen.current) return;
    onSent();
    const link = linkOfRequest(request);
    // The link may already have a query: one ending in "?a=1" continues with "&log=1", a bare one
    // with "?log=1". The extract flag is added only when a file went along.
    await openBillLink(`${link}${link.includes('?') ? '&' : '?'}log=1${attached.length > 0 ? '&extract=1' : ''}`);
    // Comes last, so that a failure to open the page leaves the dialog there to show the error.
    onClose();
  }

  async function submit() {
    const name = newName.trim();
    // The vendor may be there because an earlier press has created it.
    if (isNewVendor && name !== confirmedName.current) {
      // Declining ends the press before anything is created or sent.
      if (!(await confirmCompany({ name, type: 'supplier' }, getToken))) return;
      // Stored only after a yes. Pressing again with the same name does not ask again, while a
      // changed name does.
      confirmedName.current = name;
    }
    await (own ? logBill() : requestBill());
  }

  // Kept apart from creating the request, so that a retry repeats only the attaching and does not
  // ask the vendor a second time. If attaching throws, onSent waits for a retry that succeeds.
  async function attachSeeds({ token }: CreatedBillRequest) {
    if (token) await attempt.attach(token, seedFiles);
    onSent();
  }

  async function requestBill() {
    const company_id = await resolveBillVendor();
    const body = { email: email.trim(), purpose: purpose.trim(), work_id: liveNumberOrNull(work), company_id, invite };
    const request = await createBillRequest(body, getToken);
    // The result is set before the files are attached, so the link is already visible during the
    // upload and a failed file is reported beside it.
    setResult(request);
    await attachSeeds(request);
  }

  // From here on the form is gone for good, since nothing sets the result back. The retry uses the
  // same saving hook, so busy and error carry over.
  if (result) {
    return (
      <RequestedLinkDialog
        request={result}
        wasInviteAsked={invite}
        busy={busy}
        error={error}
        onClose={onClose}
        onRetry={() => save(() => attachSeeds(result))}
      />
    );
  }
  // Shared by the required field for asking and the optional one for logging a new vendor's bill.
  const emailField = {
    type: 'email',
    value: email,
    onChange: (event: { target: { value: string } }) => setEmail(event.target.value),
  };
  const ownLabel = files.length > 0 ? 'Continue and extract' : 'Continue';
  const saveLabel = own ? ownLabel : 'Send link';
  // The address and purpose are not checked here. A new vendor needs a name that is more than
  // spaces, and logging needs a vendor as long as there are any to choose from.
  function canSave() {
    if (isNewVendor) return newName.trim() !== '';
    // With no vendor to choose from, the press says what is missing.
    return !own || vendor !== '' || vendors.length === 0;
  }
  // When logging, the email field appears only for a new vendor, because nobody is sent a link.
  // "No work" is offered as an option once a work is chosen, as the way back to none.
  return (
    <FormDialog
      title={own ? 'Log bill' : 'Request bill'}
      detail={introduction(own, seedFiles.length)}
      busy={busy}
      error={error}
      saveLabel={saveLabel}
      onClose={onClose}
      busyLabel={saveLabel}
      canSave={canSave()}
      onSave={() => save(submit)}
    >
      <div>
        <SelectField
          label="Vendor"
          placeholder={own ? 'Choose a vendor…' : 'Not in the vendor list'}
          emptyText={props.hidesVendors ? HIDDEN_COMPANIES : undefined}
          value={vendor}
          onChange={chooseVendor}
          options={[
            ...(mayAddVendor ? [{ value: NEW_VENDOR_OPTION, label: '+ New vendor' }] : []),
            ...withDistinctNames(vendors).map(({ id, name }) => ({ value: id, label: name })),
          ]}
        />
        <p className="mt-1.5 text-ink-3 text-xs empty:hidden">
          {!own && 'The bill is filed under this vendor. '}
          {!mayAddVendor && 'An administrator, or a colleague who manages contacts, can add one that is not listed.'}
          {mayAddVendor && !own && 'Choose + New vendor if they are not listed.'}
        </p>
      </div>
      {isNewVendor && (
        <TextField
          label="Vendor name"
          placeholder="Company or person"
          hint={
            createdName && !busy ? `${createdName} is a vendor by now. A different name adds another one.` : undefined
          }
          required
          autoFocus
          value={newName}
          onChange={(event) => setNewName(event.target.value)}
        />
      )}
      {own ? (
        <>
          {isNewVendor && <TextField label="Email (optional)" {...emailField} />}
          <InvoiceFiles seedFiles={seedFiles} chosenFiles={chosenFiles} onChange={setChosenFiles} />
        </>
      ) : (
        <>
          <TextField label="Vendor email" required {...emailField} />
          <TextField
            label="What is the bill for?"
            required
            value={purpose}
            onChange={(event) => setPurpose(event.target.value)}
          />
          <SelectField
            label="Work"
            placeholder="No work"
            value={work}
            onChange={setWork}
            options={[
              ...(work ? [{ value: '', label: 'No work' }] : []),
              ...works.map(({ id, name }) => ({ value: id, label: name })),
            ]}
          />
          <Checkbox
            label="Invite them to Plovrin as a Vendor, so later they can sign in and log bills themselves. They only see their own bills and expenses."
            checked={invite}
            onChange={setInvite}
          />
        </>
      )}
    </FormDialog>
  );
}

/**
 * onChange receives the whole new list of chosen files, without the seed files.
 */
type InvoiceFilesProps = { seedFiles: File[]; chosenFiles: File[]; onChange: (chosenFiles: File[]) => void };

function InvoiceFiles({ seedFiles, chosenFiles, onChange }: InvoiceFilesProps) {
  // Must keep the same order as the list in the dialog. Otherwise the names reported as left out
  // would differ from the files that are really cut off.
  const files = [...seedFiles, ...chosenFiles];
  const leftOut = files.slice(MAX_BILL_FILES).map(({ name }) => name);
  // Seed files get no Remove button, since only chosen ones can be taken out. Removal compares
  // File objects and not names, so two files of one name stay separate; the row key is the
  // position for the same reason.
  return (
    <div className="grid grid-cols-1 gap-2">
      <div className="flex items-center justify-between gap-3 text-xs">
        <div>
          <p className="font-medium">Invoice file (optional)</p>
          <p className="text-ink-3">PDF, Word (.docx), image, or Excel — up to 8 files.</p>
        </div>
        <FileButton
          multiple
          label="Choose files"
          accept={READABLE_BILL_FILES}
          onFiles={(picked) => onChange([...chosenFiles, ...picked])}
        />
      </div>
      {files.length > 0 && (
        <FileRows label="Invoice files">
          {files.map((file, at) => (
            <FileRow key={at} name={file.name}>
              {chosenFiles.includes(file) && (
                <GhostButton
                  data-once
                  size="sm"
                  onClick={() => onChange(chosenFiles.filter((other) => other !== file))}
                >
                  Remove
                </GhostButton>
              )}
            </FileRow>
          ))}
        </FileRows>
      )}
      <FormError>
        {leftOut.length > 0 && `A bill takes ${MAX_BILL_FILES} files. Left out: ${leftOut.join(', ')}.`}
      </FormError>
    </div>
  );
}
