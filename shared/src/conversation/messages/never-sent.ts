import { KEPT_MS, unansweredRequests } from '@/core/http/unanswered-requests';
import type { ChatId, MessageId } from '../types';

/** The scope of a chat's messages among the unanswered requests. */
export const scopeOf = (chatId: ChatId | null): string => `message.${chatId}`;

const find = (chatId: ChatId, id: MessageId) => {
  const request = unansweredRequests.find(scopeOf(chatId), String(id));
  return request?.lateUntil === 0 ? request : undefined;
};

/**
 * Stores that the page closes before a message was sent, unless an earlier attempt may still arrive. The next page then need not wait
 * for it. Synchronous, because nothing else is finished on a closing page.
 */
export function markNeverSent(chatId: ChatId, id: MessageId): void {
  const options = { ms: KEPT_MS };
  const { isRepeated, token } = unansweredRequests.beginOne(scopeOf(chatId), String(id), options);
  if (!isRepeated) unansweredRequests.keep(token, 0, options);
}
export const wasNeverSent = (chatId: ChatId, id: MessageId): boolean => find(chatId, id) !== undefined;
/** Call when the message is sent after all. */
export function forgetNeverSent(chatId: ChatId, id: MessageId): void {
  const request = find(chatId, id);
  if (request) unansweredRequests.forget(request.token);
}
