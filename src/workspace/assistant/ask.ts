import { cannedAssistantReply, suggestedPrompts } from '../../assistant/questions';
import { worksShown } from '../lists/shown';
import type { State, Workspace } from '../state';

const update = (w: Workspace, changes: Partial<State['assistant']>) =>
  w.setState(({ assistant }) => ({ assistant: { ...assistant, ...changes } }));

/** Opens the drawer. A `question` starts a new conversation; without one, the earlier conversation stays. */
export function openAssistant(w: Workspace, context: string, question?: string) {
  update(w, { isOpen: true, context, ...(question && { messages: [] }) });
  if (question) askAssistant(w, question);
}

export const closeAssistant = (w: Workspace) => update(w, { isOpen: false });

export function askAssistant(w: Workspace, question: string) {
  const { context, messages } = w.getState().assistant;
  const answer = cannedAssistantReply(question, context);
  update(w, { messages: [...messages, { role: 'user', text: question }, { role: 'assistant', text: answer }] });
}

/** Suggested questions for the current screen. */
export function questionsHere(state: State): string[] {
  const { nav, openWorkId } = state.place;
  return suggestedPrompts(nav, worksShown(state).find(({ id }) => id === openWorkId)?.name);
}
