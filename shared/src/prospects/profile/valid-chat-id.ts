import type { ChatId } from '@/conversation/types';

/** Whether the id is an existing conversation's, not the placeholder of a new one. */
export function isValidSelectedChatId(id: ChatId | null | undefined): boolean {
  if (id === null || id === undefined) return false;
  if (typeof id === 'number') return Number.isFinite(id) && id > 0;
  return !['', 'new', '-1', '0'].includes(id.trim());
}
