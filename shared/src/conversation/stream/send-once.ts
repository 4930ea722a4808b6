import { KEPT_MS, onAnsweredElsewhere, unansweredRequests } from '@/core/http/unanswered-requests';
import type { ChatSession } from '../chat-session';
import type { ChatId } from '../types';
import type { Turn } from './turn';

const scopeOf = (chatId: ChatId | null) => `message.${chatId}`;

interface RegisteredSend {
  /** The message may already be under way: from another window, or from this one before it was reloaded. */
  isRepeated: boolean;
  forget: () => void;
}

/** Stores on the device that a message is being sent, until its outcome is known. */
export function registerSend(turn: Turn, chatId: ChatId): RegisteredSend {
  const { waitingMessageId, message, files = [], quotes = [] } = turn.sent ?? {};
  // Another window may send the same question under an id of its own.
  const items = [String(waitingMessageId), JSON.stringify([message, files, quotes])];
  const requests = unansweredRequests.begin(scopeOf(chatId), items, { ms: KEPT_MS });
  const forget = () => unansweredRequests.forget(...requests.map(({ token }) => token));
  turn.whenSettled(() => {
    // The outcome of a late message is still unknown.
    if (turn.stage !== 'late') forget();
  });
  return { isRepeated: requests.some(({ isRepeated }) => isRepeated), forget };
}

/** Reads the visible chat again when another window has sent a message there: the poll may miss a short answer. */
export const followWindows = (session: ChatSession, signal: AbortSignal): void =>
  onAnsweredElsewhere((scope) => {
    if (scope === scopeOf(session.poll.watched)) session.refreshWatched();
  }, signal);
