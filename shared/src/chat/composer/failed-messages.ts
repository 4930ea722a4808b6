import { draftKey } from '@/navigation/drafts';
import type { ChatMessage } from '@/conversation/types';
import { textOrEmpty } from '@/platform/read-value';
import { releaseLocalCopy } from '../attachments/attachment';
import { filesOf, isSameQuestion, type DraftStores } from './draft';
import { NO_LINKED_ITEMS } from './linked-items';

const wordsOf = ({ message }: ChatMessage): string => textOrEmpty(message).trim();

/** Removes a sent message from the composer of its chat, unless the draft has changed. */
function removeFromComposer(
  { navigation, attachments, linkedItems }: DraftStores,
  id: number,
  sent: ChatMessage,
): void {
  const key = draftKey({ id });
  const { attachments: shown, chat, otherChats } = attachments.getState();
  const uploads = (chat === key ? shown : otherChats[key]) ?? [];
  const arrived = uploads.filter(({ uploadStatus }) => uploadStatus === 'success');
  const { quotes, references } = linkedItems.all().get(key) ?? NO_LINKED_ITEMS;
  const message = navigation.getState().drafts[key] ?? '';
  if (!isSameQuestion(sent, { message, files: filesOf({ attachments: arrived, references }), quotes }))
    return;
  arrived.forEach(releaseLocalCopy);
  const others = uploads.filter((entry) => !arrived.includes(entry));
  attachments.setState(
    chat === key ? { attachments: others } : { otherChats: { ...otherChats, [key]: others } },
  );
  navigation.getState().setChatInput('', { id });
  linkedItems.update(key, () => NO_LINKED_ITEMS);
}

/**
 * Watches failed messages, which are both in their chat and in the composer. When one is resent from the
 * chat, or turns out to have arrived, its copy in the composer is removed. Returns a function that stops it.
 */
export function watchFailedMessages(stores: DraftStores): () => void {
  const { chat, navigation } = stores;
  const { subscribe, getMessagesFromMemory } = chat.getState();
  const watched = new Map<number, () => void>();

  function watchChat(chatId: number): void {
    let before: readonly ChatMessage[] = [];
    let failedMessages: readonly ChatMessage[] = [];
    const onMessages = (messages: readonly ChatMessage[]) => {
      const [previouslyFailed, known] = [failedMessages, before];
      before = messages;
      failedMessages = messages.filter(({ failed }) => failed);
      for (const message of previouslyFailed) {
        if (failedMessages.some(({ id }) => id === message.id)) continue;
        // Distinguishes a resent message from a deleted one.
        const isSent = messages.some(
          (other) =>
            other.type === 'USER' &&
            wordsOf(other) === wordsOf(message) &&
            (other.id === message.id || !known.some(({ id }) => id === other.id)),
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
    for (const end of watched.values()) end();
  };
}
