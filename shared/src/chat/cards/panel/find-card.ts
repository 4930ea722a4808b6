import type { ChatMessage } from '@/conversation/types';
import { extractChatCardActionFromMessage } from '@/conversation/results/actions';

export interface FoundCard {
  id: number;
  name: string;
}

const known = new WeakMap<readonly string[], FoundCard | null>();

function cardOf(actions: readonly string[] | undefined): FoundCard | null {
  // Customs actions may be very long; most answers have no list at all.
  if (!actions?.some((text) => text.includes('"chat_card"'))) return null;
  const found = known.get(actions);
  if (found !== undefined) return found;
  const card = extractChatCardActionFromMessage({ actions: [...actions] })?.card;
  const id = Number(card?.id);
  const result = id > 0 && Number.isFinite(id) ? { id, name: (card?.title ?? '').trim() } : null;
  known.set(actions, result);
  return result;
}

/** The newest list of prospects in a chat; the former record again while nothing about it has changed. */
export function findChatCardInMessages(
  messages: readonly ChatMessage[],
  former: FoundCard | null = null,
): FoundCard | null {
  for (let at = messages.length - 1; at >= 0; at--) {
    const card = cardOf(messages[at]?.actions);
    if (card) return former?.id === card.id && former.name === card.name ? former : card;
  }
  return null;
}
