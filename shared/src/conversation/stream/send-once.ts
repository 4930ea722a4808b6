import { KEPT_MS, onAnsweredElsewhere, unansweredRequests } from '@/core/http/unanswered-requests';
import type { ChatSession } from '../chat-session';
import type { ChatId } from '../types';
import type { Turn } from './turn';

const scopeOf = (chatId: ChatId | null) => `message.${chatId}`;

/** Reads the visible chat again when another window has sent a message there, whose answer may be too short for the poll. */
export const followWindows = (session: ChatSession, signal: AbortSignal): void =>
  onAnsweredElsewhere((scope) => {
    if (scope === scopeOf(session.poll.watched)) session.refreshWatched();
  }, signal);

/**
 * Stores on the device that a message is being sent, until its outcome is known. If it was being sent already, by another window
 * or one that has been closed, waits for as long as it can still arrive, and returns whether it has.
 */
export async function isReceivedFromElsewhere(
  { recovery }: ChatSession,
  turn: Turn,
  chatId: ChatId,
): Promise<boolean> {
  const { sent } = turn;
  if (!sent?.waitingMessageId) return false;
  const { waitingMessageId, message, files = [], quotes = [] } = sent;
  // Another window may send the same question under an id of its own.
  const items = [waitingMessageId, JSON.stringify([message, files, quotes])];
  const requests = unansweredRequests.begin(scopeOf(chatId), items, { ms: KEPT_MS });
  turn.sent = {
    ...sent,
    onSettled(accepted) {
      // After a 504 it can still arrive, even if the connection was lost then.
      if (turn.stage !== 'late') unansweredRequests.forget(...requests.map(({ token }) => token));
      sent.onSettled?.(accepted);
    },
  };
  if (!requests.some(({ isRepeated }) => isRepeated)) return false;
  turn.stage = 'late';
  return recovery.arrivesLate(chatId, turn);
}
