import { textMerger } from '@/core/storage/merge-drafts';
import { draftKey } from '@/navigation/drafts';
import type { ChatMessage } from '@/conversation/types';
import { textOrEmpty } from '@/platform/read-value';
import { releaseLocalCopy } from '../attachments/attachment';
import { getDraftFiles, hasSameInput, type DraftStores } from './draft';
import { NO_LINKED_ITEMS } from './linked-items';

const getTrimmedText = ({ message }: ChatMessage): string => textOrEmpty(message).trim();

/**
 * Removes a sent message from the composer of its chat, unless the draft has changed. Lines that were added to its text, here or
 * in another window, stay.
 */
function removeFromComposer(
  { navigation, attachments, linkedItems }: DraftStores,
  id: number,
  sent: ChatMessage,
): void {
  const key = draftKey({ id });
  const { of, change } = attachments.getState();
  const uploaded = of(key).filter(({ uploadStatus }) => uploadStatus === 'success');
  const { quotes, references } = linkedItems.all().get(key) ?? NO_LINKED_ITEMS;
  const message = navigation.getState().drafts[key] ?? '';
  const text = getTrimmedText(sent);
  const isTextOnly = !sent.files?.length && !sent.quotes?.length;
  if (isTextOnly && message.trim() !== text)
    return navigation.getState().setChatInput(textMerger.replace(message, text, undefined) ?? '', { id });
  if (!hasSameInput(sent, { message, files: getDraftFiles({ attachments: uploaded, references }), quotes }))
    return;
  uploaded.forEach(releaseLocalCopy);
  change(key, (files) => files.filter((file) => !uploaded.includes(file)));
  navigation.getState().setChatInput('', { id });
  linkedItems.update(key, () => NO_LINKED_ITEMS);
}

/**
 * Watches failed messages, which are in their chat and often in the composer too. When one is resent from the
 * chat, or turns out to have arrived, its copy in the composer is removed. Returns a function that stops it.
 */
export function watchFailedMessages(stores: DraftStores): () => void {
  const { chat, navigation } = stores;
  const { subscribe, getMessagesFromMemory } = chat.getState();
  const watched = new Map<number, () => void>();

  function watchChat(chatId: number): void {
    let previousMessages: readonly ChatMessage[] = [];
    let failedMessages: readonly ChatMessage[] = [];
    const onMessages = (messages: readonly ChatMessage[]) => {
      const [previouslyFailed, knownBefore] = [failedMessages, previousMessages];
      previousMessages = messages;
      failedMessages = messages.filter(({ failed }) => failed);
      for (const message of previouslyFailed) {
        if (failedMessages.some(({ id }) => id === message.id)) continue;
        // Distinguishes a resent message from a deleted one.
        const isSent = messages.some(
          (other) =>
            other.type === 'USER' &&
            getTrimmedText(other) === getTrimmedText(message) &&
            (other.id === message.id || !knownBefore.some(({ id }) => id === other.id)),
        );
        if (isSent) removeFromComposer(stores, chatId, message);
      }
    };
    watched.set(chatId, subscribe(chatId, onMessages));
    onMessages(getMessagesFromMemory(chatId));
  }
  const watchOpenChat = () => {
    const { selectedConversationId: id } = navigation.getState();
    if (id > 0 && !watched.has(id)) watchChat(id);
  };
  watchOpenChat();
  const stop = navigation.subscribe(watchOpenChat);
  return () => {
    stop();
    for (const unsubscribe of watched.values()) unsubscribe();
  };
}
