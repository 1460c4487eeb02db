import type { StoreApi } from 'zustand';
import type { AssistantMessage } from '../assistant/AskAssistantDrawer';
import type { MeRecord } from '../auth/me';
import type { SignInUser } from '../auth/sign-in-client';
import type { ChatBadge } from '../chat/chat-badge';
import type { RecordChatRequest } from '../chat/record-chats';
import type { SlackSubject } from '../connections/slack/link-api';
import type { SignatureRequestIntent } from '../esign/signature-contexts';
import type { KeptProjectChoices } from '../intake/new-project/NewProjectDialog';
import type { InboxBrief } from '../intake/suggestions/suggestions';
import type { ArPanelRequest } from '../invoices/ar-panel-request';
import type { NoticeTone } from '../kit/pop-ups/Notice';
import type { Dropped } from '../lib/device/dropped-files';
import type { Theme } from '../lib/device/theme';
import type { TokenGetter } from '../lib/requests/api';
import type { PlatformData } from '../state/data';
import type { ListValues } from './lists/values';
import type { NewCompanyRequest } from './overlays/open-new-company';
import type { BillDialogRequest } from './overlays/open-request-bill';
import type { Entry } from './place/entry';
import type { Place } from './place/place';

/** The signed-in person's access to the API. */
export type Server = { me: MeRecord; getToken: TokenGetter };

/** A list loaded from the server. Old rows stay during a reload and after a failure. */
export type Loaded<T> = {
  value: T;
  /** A counter that is incremented to request a reload. */
  asked: number;
} & ({ state: 'waiting' | 'loading' | 'ready' } | { state: 'failed'; why: string });

export type ListName = keyof ListValues;
export type Lists = { [Name in ListName]: Loaded<ListValues[Name]> };

export type State = {
  user: SignInUser | null;
  /** Null in the sample workspace. Check this field, not the build settings. */
  server: Server | null;
  data: PlatformData;
  place: Place;
  entry: Entry;
  /** The list row that opened the current place. Back returns to that row. */
  fromRow: string | null;
  lists: Lists;
  /** Incremented when the page comes back into sight, to have the old lists of the open screen read again. */
  timesBackInSight: number;
  /** A source of the tasks has been loading for so long that the other tasks are shown without it. */
  isTaskSourceSlow: boolean;
  chat: ChatBadge;
  notice: { id: number; message: string; tone: NoticeTone } | null;
  device: { theme: Theme; sidebarHidden: boolean };
  /** When the search was last opened; null while it is closed. */
  searchOpened: number | null;
  /** The files that the new-document dialog was opened with; null while it is closed. */
  newDocument: Dropped | null;
  /** What the new-company dialog starts with; null while it is closed. */
  newCompany: NewCompanyRequest | null;
  /** What the dialog that requests or logs a bill starts with; null while it is closed. */
  billRequestDialog: BillDialogRequest | null;
  /** Null while the dialog that sets up the organization is closed. */
  onboardingOpen: true | null;
  /** The dialog that creates a record; null while none is open. */
  createDialog: 'work-guided' | null;
  /** What smart create is open for; "work-quick" is a quote entered by hand. No control opens it. */
  smartCreate: 'work-quick' | 'company' | 'invoice' | 'purchase-request' | null;
  /** The link with which a new vendor chooses a password, shown because its e-mail could not be sent. `next` follows. */
  vendorLogin: { email: string; setupLink: string; next: SlackSubject | null } | null;
  /** The new record for which a Slack channel is being offered. */
  slackLinkOffer: SlackSubject | null;
  /** The open question about a record's chat. */
  recordChatRequest: RecordChatRequest | null;
  keptProjectChoices: KeptProjectChoices | undefined;
  /** What is being prepared for e-signature; null while that layer is closed. */
  signatureIntent: SignatureRequestIntent | null;
  /** Incremented to make every screen with documents load them again. */
  signatureRevision: number;
  /** Incremented to make the Documents section load its list again. */
  documentsReload: number;
  /** What the invoice editor or a drawer of the receivables was opened for; null while they are closed. */
  invoicePanel: ArPanelRequest | null;
  /** The drawer of documents to process; null while it is closed. */
  inboxOpen: true | null;
  /** What the home's suggestions last reported, for the daily briefing. */
  inboxBrief: InboxBrief | null;
  /** Incremented to build the home's suggestions afresh. */
  inboxSectionKey: number;
  /** The conversation stays when its drawer closes. */
  assistant: { isOpen: boolean; context: string; messages: AssistantMessage[] };
  navigationPreview: 'real' | 'workspace' | 'vendor';
};

export type Workspace = StoreApi<State>;
