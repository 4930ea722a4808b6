import type { ChatMessage, MessageId } from '@/conversation/types';

const has = (ids: ReadonlySet<string>, id: MessageId): boolean => ids.has(String(id));

export const withoutMessages = (messages: ChatMessage[], ids: ReadonlySet<string>): ChatMessage[] =>
  messages.filter(({ id }) => !has(ids, id));

/** Restores removed messages behind their former predecessors. Keeps messages that were added or changed since. */
export function restoreMessages(
  current: ChatMessage[],
  before: ChatMessage[],
  ids: ReadonlySet<string>,
): ChatMessage[] {
  const result = [...current];
  for (const [index, message] of before.entries()) {
    if (!has(ids, message.id) || result.some(({ id }) => String(id) === String(message.id))) continue;
    const earlier = new Set(before.slice(0, index).map(({ id }) => String(id)));
    result.splice(result.findLastIndex(({ id }) => has(earlier, id)) + 1, 0, message);
  }
  return result;
}
