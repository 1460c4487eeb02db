import { createContext, use } from 'react';
import { createStore, useStore } from 'zustand';
import type { AuthContextValue } from '../auth/AuthProvider';
import { currentOrganization } from '../auth/me';
import { EMPTY_CHAT_BADGE } from '../chat/chat-badge';
import type { PlatformData } from '../state/data';
import { DEFAULT_CAPABILITIES, DEFAULT_NOTIFICATION_PREFS, startingInvoiceTemplate } from '../state/defaults';
import { roleName } from '../state/roles';
import { readDevice } from './device';
import { sampleTemplates } from './lists/sample-templates';
import { NOTHING_YET } from './lists/values';
import { identityOf } from './person';
import { readEntry } from './place/entry';
import { correct, firstPlace } from './place/go';
import { settle } from './place/settle';
import { readNavigationPreview } from './preview';
import type { Lists, State, Workspace } from './state';

type Session = Pick<AuthContextValue, 'user' | 'me' | 'getToken'>;

/** The initial data of a workspace with a server: no records, and only the person's and organization's own names. */
function dataOf({ user, me }: Session): PlatformData {
  const organization = currentOrganization(me ?? undefined)?.name ?? '';
  return {
    user: { firstName: '', lastName: '', email: '', role: roleName(me?.user.role), ...(user && identityOf(user)) },
    organization: { name: organization, logoUrl: '' },
    workspace: { preset: '', capabilities: DEFAULT_CAPABILITIES },
    notificationPrefs: DEFAULT_NOTIFICATION_PREFS,
    invoiceTemplate: startingInvoiceTemplate(organization, user?.email ?? ''),
    teamMembers: [],
    teams: [],
    companies: [],
    contacts: [],
    products: [],
    works: [],
    attention: [],
    invoices: [],
    bills: [],
    purchaseRequests: [],
    purchaseOrders: [],
    playbooks: [],
    approvals: [],
    notifications: [],
    auditLog: [],
    approvalRules: [],
    inbox: [],
  };
}

const FIRST_LISTS = Object.fromEntries(
  Object.entries(NOTHING_YET).map(([name, value]) => [name, { value, asked: 0, state: 'waiting' }]),
) as Lists;

const serverOf = ({ me, getToken }: Session): State['server'] => me && getToken && { me, getToken };

/** Creates the store for a signed-in person, or for the sample data when there is no server. */
export function createWorkspace(session: Session, address: URL, sample?: PlatformData): Workspace {
  const { user } = session;
  const data = sample ? { ...sample, user: { ...sample.user, ...(user && identityOf(user)) } } : dataOf(session);
  const state: State = {
    user,
    server: sample ? null : serverOf(session),
    data,
    place: firstPlace(address),
    entry: readEntry(address),
    fromRow: null,
    lists: sample
      ? { ...FIRST_LISTS, templates: { value: sampleTemplates(data), asked: 0, state: 'ready' } }
      : FIRST_LISTS,
    timesBackInSight: 0,
    isTaskSourceSlow: false,
    chat: EMPTY_CHAT_BADGE,
    notice: null,
    device: readDevice(),
    searchOpened: null,
    invoicePanel: null,
    newDocument: null,
    newCompany: null,
    billRequestDialog: null,
    onboardingOpen: null,
    createDialog: null,
    smartCreate: null,
    vendorLogin: null,
    slackLinkOffer: null,
    recordChatRequest: null,
    keptProjectChoices: undefined,
    signatureIntent: null,
    signatureRevision: 0,
    documentsReload: 0,
    inboxOpen: null,
    inboxBrief: null,
    inboxSectionKey: 0,
    assistant: { isOpen: false, context: 'Home', messages: [] },
    navigationPreview: readNavigationPreview(),
  };
  return createStore<State>(() => ({ ...state, place: settle(state) }));
}

/** Applies a new session. Rights may have changed, so every list is reloaded. */
export function takeSession(w: Workspace, session: Session) {
  const { server, data, user } = w.getState();
  const next = serverOf(session);
  if (!server || !next) return;
  const isSame = next.me === server.me && next.getToken === server.getToken && session.user === user;
  if (isSame) return;
  w.setState({ user: session.user, server: next, data: { ...data, user: dataOf(session).user } });
  // Corrects the place only if the new rights forbid it. Otherwise the address must stay: after a two-step check it may
  // name a place that the workspace has yet to open.
  const state = w.getState();
  if (settle(state) !== state.place) correct(w);
}

const WorkspaceContext = createContext<Workspace | null>(null);
export const WorkspaceProvider = WorkspaceContext.Provider;

/** The workspace store, for passing to actions. Does not subscribe to changes. */
export function useHandle(): Workspace {
  const w = use(WorkspaceContext);
  if (!w) throw new Error('useHandle must be used inside the workspace');
  return w;
}

/** Subscribes to a value of the state. A selector that builds a new object on each call renders without end. */
export const useWorkspace = <T>(selector: (state: State) => T): T => useStore(useHandle(), selector);
