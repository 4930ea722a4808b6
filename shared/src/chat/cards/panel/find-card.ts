import { onceFor } from '@/platform/once-for';
import type { ChatMessage } from '@/conversation/types';
import { extractChatCardActionFromMessage } from '@/conversation/results/actions';

export interface FoundCard {
  id: number;
  name: string;
}

const cardOf = onceFor((actions: readonly string[]): FoundCard | null => {
  // Customs actions can be very long, and most answers have no list; this skips parsing them.
  if (!actions.some((text) => text.includes('"chat_card"'))) return null;
  const card = extractChatCardActionFromMessage({ actions: [...actions] })?.card;
  const id = Number(card?.id);
  return id > 0 && Number.isFinite(id) ? { id, name: (card?.title ?? '').trim() } : null;
});

/** Finds the newest prospect list in a chat. Returns `previous` if it is unchanged, to avoid renders. */
export function findChatCardInMessages(
  messages: readonly ChatMessage[],
  previous: FoundCard | null = null,
): FoundCard | null {
  for (let index = messages.length - 1; index >= 0; index--) {
    const { actions } = messages[index] ?? {};
    const card = actions && cardOf(actions);
    if (card) return previous?.id === card.id && previous.name === card.name ? previous : card;
  }
  return null;
}
