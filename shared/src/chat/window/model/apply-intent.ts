import type { StoreApi } from 'zustand';
import type { ChatContextValue, ComposerIntent } from '@/conversation/chat-context';
import { setReferencedFiles } from '@/conversation/library/file-reference-draft';
import { getLastPrompt, setLastPrompt } from '@/conversation/last-prompt';
import { mergeComposerQuotes } from '@/conversation/merge-composer-quotes';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { getComposerExtras, insertPrompt, type ChatChoice } from './intents';

function openChat(navigation: StoreApi<NavigationContextValue>, choice: ChatChoice): void {
  const { addNewChat, handleNewChat, handlerSelectConversationById } = navigation.getState();
  if (choice.kind === 'agent') addNewChat(choice.name, choice.agentId);
  if (choice.kind === 'new') handleNewChat();
  if (choice.kind === 'select') handlerSelectConversationById(choice.chatId);
}

/** Puts the content of a request into the composer of the open chat without sending it. */
function fillComposer(
  chat: StoreApi<ChatContextValue>,
  navigation: StoreApi<NavigationContextValue>,
  intent: ComposerIntent,
): void {
  const { quotes = [], presetChatInput: preset, presetFileReferences: files, autoSend } = intent;
  if (files) setReferencedFiles(files);
  if (autoSend) return;
  const { setComposerQuotes, setInputFocused } = chat.getState();
  if (quotes.length) setComposerQuotes((current) => mergeComposerQuotes(current, quotes));
  if (preset !== undefined) {
    const { selectedConversation, setChatInput } = navigation.getState();
    const previousPrompt = getLastPrompt(selectedConversation).text;
    // Requests with files come from editing a question.
    setLastPrompt(selectedConversation, { text: preset, isQuestion: files !== undefined });
    setChatInput((typed) => insertPrompt(preset, typed, previousPrompt));
  }
  if (preset !== undefined || quotes.length) setInputFocused(true);
}

/** Opens the chat that was chosen for a request, fills its composer, and sends the text if requested. */
export function applyIntent(
  chat: StoreApi<ChatContextValue>,
  navigation: StoreApi<NavigationContextValue>,
  intent: ComposerIntent,
  choice: ChatChoice,
): void {
  openChat(navigation, choice);
  fillComposer(chat, navigation, intent);
  const extras = getComposerExtras(intent, navigation.getState().selectedConversationId);
  if (extras) chat.getState().applyComposerExtras(extras);
}
