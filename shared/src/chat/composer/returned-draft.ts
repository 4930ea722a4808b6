import { draftKey } from '@/navigation/drafts';
import { composerQuoteKey } from '@/conversation/merge-composer-quotes';
import type { ChatMessage, FileReference } from '@/conversation/types';
import { isSameReference } from '@/conversation/library/file-reference';
import { listOf } from '@/platform/text-of';
import { release, type ComposerAttachment } from '../attachments/attachment';
import { says, type DraftPlaces } from './draft';

/** Takes a message out of the box of its chat, with all that went along. */
function withdraw({ navigation, attachments, enclosures }: DraftPlaces, id: number, sent: ChatMessage): void {
  const key = draftKey({ id });
  if (!says(sent, navigation.getState().drafts[key])) return;
  const files = listOf(sent.files) as Partial<FileReference>[];
  const quotes = new Set(listOf(sent.quotes).map(composerQuoteKey));
  const isSent = (entry: ComposerAttachment) => files.some((file) => file.key === entry.key);
  const { attachments: shown, chat, waiting } = attachments.getState();
  const uploads = (chat === key ? shown : waiting[key]) ?? [];
  const others = uploads.filter((entry) => !isSent(entry));
  uploads.filter(isSent).forEach(release);
  attachments.setState(chat === key ? { attachments: others } : { waiting: { ...waiting, [key]: others } });
  navigation.getState().setChatInput('', { id });
  enclosures.change(key, (enclosed) => ({
    quotes: enclosed.quotes.filter((quote) => !quotes.has(composerQuoteKey(quote))),
    references: enclosed.references.filter(
      (reference) => !files.some((file) => isSameReference(file as FileReference, reference)),
    ),
  }));
}

/**
 * A refused message stands both in its chat, where it can be sent again, and in the composer. Once it has been sent from
 * there, or has arrived after all, it leaves the box, unless that says something else by now. Gives the way to stop.
 */
export function followRefused(places: DraftPlaces): () => void {
  const { chat, navigation } = places;
  const { subscribe, getMessagesFromMemory } = chat.getState();
  const followed = new Map<number, () => void>();

  function follow(chatId: number): void {
    let before: readonly ChatMessage[] = [];
    let refused: readonly ChatMessage[] = [];
    const look = (messages: readonly ChatMessage[]) => {
      const [formerly, known] = [refused, before];
      before = messages;
      refused = messages.filter(({ failed }) => failed);
      for (const message of formerly) {
        if (refused.some(({ id }) => id === message.id)) continue;
        // One that was deleted has left no other behind.
        const isSent = messages.some(
          (other) =>
            other.type === 'USER' &&
            says(other, message.message) &&
            (other.id === message.id || !known.some(({ id }) => id === other.id)),
        );
        if (isSent) withdraw(places, chatId, message);
      }
    };
    followed.set(chatId, subscribe(chatId, look));
    look(getMessagesFromMemory(chatId));
  }
  const followOpen = () => {
    const { selectedConversationId: id } = navigation.getState();
    if (id > 0 && !followed.has(id)) follow(id);
  };
  followOpen();
  const stop = navigation.subscribe(followOpen);
  return () => {
    stop();
    for (const end of followed.values()) end();
  };
}
