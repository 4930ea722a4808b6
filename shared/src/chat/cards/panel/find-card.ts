import { onceFor } from '@/platform/once-for';
import type { ChatMessage } from '@/conversation/types';
import { extractChatCardActionFromMessage } from '@/conversation/results/actions';

export interface FoundCard {
  id: number;
  name: string;
}

const cardOf = onceFor((actions: readonly string[]): FoundCard | null => {
  // Customs actions may be very long; most answers have no list at all.
  if (!actions.some((text) => text.includes('"chat_card"'))) return null;
  const card = extractChatCardActionFromMessage({ actions: [...actions] })?.card;
  const id = Number(card?.id);
  return id > 0 && Number.isFinite(id) ? { id, name: (card?.title ?? '').trim() } : null;
});

/** The newest list of prospects in a chat; the former record again while nothing about it has changed. */
export function findChatCardInMessages(
  messages: readonly ChatMessage[],
  former: FoundCard | null = null,
): FoundCard | null {
  for (let at = messages.length - 1; at >= 0; at--) {
    const { actions } = messages[at] ?? {};
    const card = actions && cardOf(actions);
    if (card) return former?.id === card.id && former.name === card.name ? former : card;
  }
  return null;
}
