import { KEPT_MS, onAnsweredElsewhere, unansweredRequests } from '@/core/http/unanswered-requests';
import type { ChatSession } from '../chat-session';
import type { ChatId } from '../types';
import type { Turn } from './turn';

const scopeOf = (chatId: ChatId | null) => `message.${chatId}`;

/**
 * Stores on the device that a message is being sent, until its outcome is known. Returns whether that was stored already: by
 * another window, or before this one was loaded again.
 */
export function registerSend(turn: Turn, chatId: ChatId): boolean {
  const { waitingMessageId, message, files = [], quotes = [] } = turn.sent ?? {};
  // Another window may send the same question under an id of its own.
  const items = [String(waitingMessageId), JSON.stringify([message, files, quotes])];
  const requests = unansweredRequests.begin(scopeOf(chatId), items, { ms: KEPT_MS });
  turn.whenSettled(() => {
    // After a 504 it can still arrive, even if the connection was lost then.
    if (turn.stage !== 'late') unansweredRequests.forget(...requests.map(({ token }) => token));
  });
  return requests.some(({ isRepeated }) => isRepeated);
}

/** Reads the visible chat again when another window has sent a message there, whose answer may be too short for the poll. */
export const followWindows = (session: ChatSession, signal: AbortSignal): void =>
  onAnsweredElsewhere((scope) => {
    if (scope === scopeOf(session.poll.watched)) session.refreshWatched();
  }, signal);
