import { useEffect } from 'react';
import { AskAssistantDrawer } from '../../assistant/AskAssistantDrawer';
import { AssistantFloatingButton } from '../../assistant/AssistantFloatingButton';
import { loadHelpChat } from '../../assistant/help-chat';
import { loadAssistant, openNewDocument } from '../overlays/open-new-document';
import { effectiveMoneyTab } from '../place/money-tabs';
import type { State } from '../state';
import { useHandle, useWorkspace } from '../workspace';
import { askAssistant, closeAssistant, questionsHere } from './ask';
import { assistantLinks } from './links';

/** The assistant greets each screen anew: these count as screens. */
function screenKey(state: State): string {
  const { nav, settingsSection } = state.place;
  return `${nav}:${nav === 'money' ? effectiveMoneyTab(state) : ''}:${nav === 'settings' ? settingsSection : ''}`;
}

/** Help that waits at the edge of the work: the assistant, and the help chat out of sight. */
export default function Assistant() {
  const w = useHandle();
  const state = useWorkspace((now) => now);
  const { place, assistant, newDocument } = state;
  useEffect(() => {
    // Whoever opens it later is told.
    loadHelpChat().catch(() => {});
    loadAssistant().catch(() => {});
  }, []);
  return (
    <>
      {/* In the dialog the same face speaks. It still takes the focus back afterwards, so it may only be out of sight. */}
      <div className={newDocument ? 'opacity-0' : ''}>
        <AssistantFloatingButton
          autoOpenOnIdle={place.nav === 'home' && !assistant.isOpen && !newDocument}
          hidden={place.nav === 'documents' && place.openDocId !== null}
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
