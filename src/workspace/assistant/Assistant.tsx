import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { AskAssistantDrawer } from '../../assistant/AskAssistantDrawer';
import { AssistantFloatingButton } from '../../assistant/AssistantFloatingButton';
import { loadHelpChat } from '../../assistant/help-chat';
import { openNewDocument } from '../overlays/open-new-document';
import { effectiveMoneyTab } from '../place/money-tabs';
import type { State } from '../state';
import { useHandle, useWorkspace } from '../workspace';
import { askAssistant, closeAssistant, questionsHere } from './ask';
import { assistantLinks, labelOf } from './links';

/** Identifies the current screen. The assistant greets again whenever this key changes. */
function screenKey(state: State): string {
  const { nav, settingsSection } = state.place;
  if (nav === 'money') return `money ${effectiveMoneyTab(state)}`;
  if (nav === 'settings') return `settings ${settingsSection}`;
  return nav;
}

/** The floating assistant. Also preloads the help chat. */
export default function Assistant() {
  const w = useHandle();
  const assistant = useWorkspace((state) => state.assistant);
  const newDocument = useWorkspace((state) => state.newDocument);
  const isHome = useWorkspace(({ place }) => place.nav === 'home');
  const links = useWorkspace(useShallow(assistantLinks));
  const chat = useWorkspace((state) => state.chat);
  useEffect(() => {
    // A failed preload is ignored: the error shows when the person opens the feature.
    loadHelpChat().catch(() => {});
  }, []);
  return (
    <>
      {/* The new-document dialog shows the same portrait. The button stays mounted, to take the focus back afterwards. */}
      <div className={newDocument ? 'opacity-0' : ''}>
        <AssistantFloatingButton
          autoOpenOnIdle={isHome && !assistant.isOpen && !newDocument}
          // In a conversation, the button would cover Send.
          hidden={useWorkspace(
            ({ place }) =>
              (place.nav === 'documents' && place.openDocId !== null) ||
              (place.nav === 'chat' && place.chatConversationId !== null),
          )}
          screenKey={useWorkspace(screenKey)}
          onUploadDocument={(dropped) => openNewDocument(w, dropped)}
          links={links.map((link) => ({ label: labelOf(link, chat), detail: link.detail, onOpen: () => link.open(w) }))}
        />
      </div>
      <AskAssistantDrawer
        open={assistant.isOpen}
        onClose={() => closeAssistant(w)}
        contextLabel={assistant.context}
        suggestedPrompts={useWorkspace(useShallow(questionsHere))}
        messages={assistant.messages}
        onSend={(question) => askAssistant(w, question)}
      />
    </>
  );
}
