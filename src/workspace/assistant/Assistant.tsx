import { useEffect } from 'react';
import { AskAssistantDrawer } from '../../assistant/AskAssistantDrawer';
import { AssistantFloatingButton } from '../../assistant/AssistantFloatingButton';
import { loadHelpChat } from '../../assistant/help-chat';
import { openNewDocument } from '../overlays/open-new-document';
import { effectiveMoneyTab } from '../place/money-tabs';
import type { State } from '../state';
import { useHandle, useWorkspace } from '../workspace';
import { askAssistant, closeAssistant, questionsHere } from './ask';
import { assistantLinks } from './links';

/** Identifies the current screen. The assistant greets again whenever this key changes. */
function screenKey(state: State): string {
  const { nav, settingsSection } = state.place;
  return `${nav}:${nav === 'money' ? effectiveMoneyTab(state) : ''}:${nav === 'settings' ? settingsSection : ''}`;
}

/** The floating assistant. Also preloads the help chat. */
export default function Assistant() {
  const w = useHandle();
  const state = useWorkspace((now) => now);
  const { place, assistant, newDocument } = state;
  useEffect(() => {
    // A failed preload is ignored: the error shows when the person opens the feature.
    loadHelpChat().catch(() => {});
  }, []);
  return (
    <>
      {/* The new-document dialog shows the same portrait. The button stays mounted, to take the focus back afterwards. */}
      <div className={newDocument ? 'opacity-0' : ''}>
        <AssistantFloatingButton
          autoOpenOnIdle={place.nav === 'home' && !assistant.isOpen && !newDocument}
          // In a conversation, the button would cover Send.
          hidden={
            (place.nav === 'documents' && place.openDocId !== null) ||
            (place.nav === 'chat' && place.chatConversationId !== null)
          }
          screenKey={screenKey(state)}
          onUploadDocument={(dropped) => openNewDocument(w, dropped)}
          links={assistantLinks(state).map(({ open, ...link }) => ({ ...link, onOpen: () => open(w) }))}
        />
      </div>
      <AskAssistantDrawer
        open={assistant.isOpen}
        onClose={() => closeAssistant(w)}
        contextLabel={assistant.context}
        suggestedPrompts={questionsHere(state)}
        messages={assistant.messages}
        onSend={(question) => askAssistant(w, question)}
      />
    </>
  );
}
