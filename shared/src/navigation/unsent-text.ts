import type { StoreApi } from 'zustand';
import type { NavigationContextValue } from './navigation-context';

type Navigation = StoreApi<NavigationContextValue>;

/** By user, since every user has a store of their own. */
const waiting = new WeakMap<Navigation, Map<number, string>>();

function take(shell: Navigation): string {
  const { selectedConversationId: chat } = shell.getState();
  const text = waiting.get(shell)?.get(chat) ?? '';
  waiting.get(shell)?.delete(chat);
  return text;
}

/** Goes to another chat. What was being written waits in its own chat until the user comes back to it. */
export function goToChat(shell: Navigation, go: () => void): void {
  const { selectedConversationId: left, chatInput } = shell.getState();
  const texts = waiting.get(shell) ?? new Map<number, string>();
  waiting.set(shell, texts.set(left, chatInput));
  go();
  shell.getState().setChatInput(take(shell));
}

/** Begins a new chat with the text that is being written, or else with the one that was left in it. */
export function goToNewChat(shell: Navigation, go: () => void): void {
  go();
  const text = take(shell);
  shell.getState().setChatInput((typed) => (typed.trim() ? typed : text));
}
