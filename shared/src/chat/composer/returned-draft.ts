import { draftKey } from '@/navigation/drafts';
import type { ChatMessage } from '@/conversation/types';
import { textOf } from '@/platform/text-of';
import { release } from '../attachments/attachment';
import { filesOf, isSameQuestion, type DraftPlaces } from './draft';
import { NOTHING_ENCLOSED } from './enclosures';

const wordsOf = ({ message }: ChatMessage): string => textOf(message).trim();

/** Takes a message out of the box of its chat, unless that holds something else by now. */
function withdraw({ navigation, attachments, enclosures }: DraftPlaces, id: number, sent: ChatMessage): void {
  const key = draftKey({ id });
  const { attachments: shown, chat, otherChats } = attachments.getState();
  const uploads = (chat === key ? shown : otherChats[key]) ?? [];
  const arrived = uploads.filter(({ uploadStatus }) => uploadStatus === 'success');
  const { quotes, references } = enclosures.all().get(key) ?? NOTHING_ENCLOSED;
  const message = navigation.getState().drafts[key] ?? '';
  if (!isSameQuestion(sent, { message, files: filesOf({ attachments: arrived, references }), quotes }))
    return;
  arrived.forEach(release);
  const others = uploads.filter((entry) => !arrived.includes(entry));
  attachments.setState(
    chat === key ? { attachments: others } : { otherChats: { ...otherChats, [key]: others } },
  );
  navigation.getState().setChatInput('', { id });
  enclosures.change(key, () => NOTHING_ENCLOSED);
}

/**
 * A refused message stands both in its chat, where it can be sent again, and in the composer. Once it has been sent from
 * there, or has arrived after all, it leaves the box, unless that holds something else by now. Gives the way to stop.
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
            wordsOf(other) === wordsOf(message) &&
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
