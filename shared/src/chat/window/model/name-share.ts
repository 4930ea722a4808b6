import type { ChatMessage, MessageId } from '@/conversation/types';

const NAME_LENGTH = 20;

/** Returns the name of a share: the text of the last selected message, or the chat's name. */
export function nameShare(
  selectedIds: readonly MessageId[],
  messages: readonly ChatMessage[],
  chatName: string | undefined,
): string {
  const last = selectedIds.at(-1);
  const text = messages.find(({ id }) => Number(id) === Number(last))?.message?.trim() ?? '';
  if (!text) return chatName ?? '';
  const letters = Array.from(text);
  return letters.length > NAME_LENGTH ? `${letters.slice(0, NAME_LENGTH).join('')}...` : text;
}
