import type { Dispatch, SetStateAction } from 'react';
import type { StoredFile } from '../../files/stored-file';
import type { TokenGetter } from '../../lib/requests/api';
import type { PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import type { PlatformInvoice } from '../../state/invoice';
import type { InvoiceLine } from '../../state/ledger';
import type { ActionResult } from '../../state/updates';
import type { PlatformWork } from '../../state/work';
import type { InvoiceRecord } from '../invoice-record';
import type { CustomerRights } from './customer/save-customer';
import type { Choices, FormChange, InvoiceEditorSeed, InvoiceForm } from './invoice-form';
import type { Found, Payment, Reading } from './readings';
import type { EditorSettings } from './use-editor-settings';

export type SetLines = Dispatch<SetStateAction<InvoiceLine[]>>;

export type InvoiceEditorProps = {
  data: PlatformData;
  seed?: InvoiceEditorSeed;
  /** The id of a server's invoice or of a document of the simulated ledger. */
  editingInvoiceId?: string;
  liveCompanies: PlatformCompany[];
  liveWorks: PlatformWork[];
  /** The invoices of all customers. Undefined until they have loaded. */
  invoices: PlatformInvoice[] | undefined;
  customerRights: CustomerRights;
  /** `busy` and `error` tell how the action that was handed to `onRun` is going. */
  busy?: boolean;
  error?: string | null;
  onClose: () => void;
  /** Runs a save of the simulated ledger. */
  onRun: (action: () => ActionResult) => void;
  onApply: (data: PlatformData, message: string) => void;
  onToast: (message: string) => void;
  /** Called when invoices or companies have changed on the server. Gets the invoices as the last answers show them. */
  onLiveChanged: (saved?: InvoiceRecord[]) => void;
  /** Gets a company that was created or changed on the server. */
  onCompanyCreated: (company: PlatformCompany) => void;
  onOpenInvoice: (invoiceId: string) => void;
};

/** A saved invoice as the server last showed it, and the form as it stood then. */
export type Opened = { invoice: InvoiceRecord; choices: Choices; lines: InvoiceLine[] };

/** What the sections of the open editor share. It holds no lines, so it stays the same while a line is typed. */
export type Editor = {
  host: InvoiceEditorProps;
  /** Null in the sample workspace. */
  getToken: TokenGetter | null;
  /** The server's invoice that is being edited. */
  invoiceId: number | null;
  customers: PlatformCompany[];
  /** The works of the chosen customer. */
  works: PlatformWork[];
  form: InvoiceForm;
  settings: EditorSettings;
  busy: boolean;
  /** Absent for a new invoice. */
  opened?: Opened;
  setOpened: (opened: Opened) => void;
  /** Fills the form from a saved invoice. `edited` is that invoice with the person's own changes, if there are any. */
  openInvoice: (invoice: InvoiceRecord, files?: StoredFile[], edited?: InvoiceRecord) => void;
  change: Dispatch<FormChange>;
  setLines: SetLines;
  /** What documents have filled in so far. */
  reading?: Reading;
  /** Fills in what a document says. */
  read: (found: Found) => void;
  /** Notes what has become of one payment of the contract. */
  markPayment: (id: string, fields: Pick<Payment, 'isTicked' | 'hasDraft'>) => void;
  /** Runs a write while the dialog is busy. A failure goes to the dialog's error line. */
  save: (send: () => Promise<void>) => void;
  setError: (error: string | null) => void;
};
