import type { StoreApi } from 'zustand';
import type { AssistantMessage } from '../assistant/AskAssistantDrawer';
import type { MeRecord } from '../auth/me';
import type { SignInUser } from '../auth/sign-in-client';
import type { ChatBadge } from '../chat/chat-badge';
import type { NoticeTone } from '../kit/pop-ups/Notice';
import type { Dropped } from '../lib/device/dropped-files';
import type { Theme } from '../lib/device/theme';
import type { TokenGetter } from '../lib/requests/api';
import type { PlatformData } from '../state/data';
import type { ListValues } from './lists/values';
import type { Place } from './place/place';

/** The API as one signed-in person. */
export type Server = { me: MeRecord; getToken: TokenGetter };

/** A list of the server's. Old rows stay while it loads again, and after a failure. */
export type Loaded<T> = {
  value: T;
  /** Grows with each wish to have it loaded again. */
  asked: number;
} & ({ state: 'waiting' | 'loading' | 'ready' } | { state: 'failed'; why: string });

export type ListName = keyof ListValues;
export type Lists = { [Name in ListName]: Loaded<ListValues[Name]> };

export type State = {
  user: SignInUser | null;
  /** Null: the sample workspace. Nobody asks for settings again. */
  server: Server | null;
  data: PlatformData;
  place: Place;
  /** The row of a list that led here: Back leads to it again. */
  fromRow: string | null;
  lists: Lists;
  chat: ChatBadge;
  notice: { id: number; message: string; tone: NoticeTone } | null;
  device: { theme: Theme; sidebarHidden: boolean };
  /** When the search was last opened; null while it is closed. */
  searchOpened: number | null;
  /** What a new document begins with, while one is being brought in. */
  newDocument: Dropped | null;
  /** The conversation stays when its drawer closes. */
  assistant: { isOpen: boolean; context: string; messages: AssistantMessage[] };
  navigationPreview: 'real' | 'workspace' | 'vendor';
};

export type Workspace = StoreApi<State>;
