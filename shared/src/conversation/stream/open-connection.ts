import type { StreamRequest } from '@/core/http/stream-reader';
import type { ChatId } from '../types';
import type { ChatSession } from '../chat-session';
import type { StreamStatus } from '../recovery/stream-status';
import type { StreamStartOptions } from '../stream-state';
import { ChatStreamConnection } from './connection';
import { ConnectionOutcome } from './connection-outcome';
import { limitConnections } from './limit-connections';
import { confirmSend } from './settle-send';
import type { Turn } from './turn';

/**
 * Why a question is not to be sent: an answer that nobody here has heard of still runs (`status`), and the question would end
 * it; or the service has this very question.
 *
 * @param isUnsure the question before was given up without knowing whether it has arrived. Whoever then sends the same once
 *   more gets the answer to that one, and pays for it once.
 */
export async function findObstacle(
  session: ChatSession,
  turn: Turn,
  chatId: ChatId,
  isUnsure: boolean,
): Promise<{ status?: StreamStatus } | null> {
  if (isUnsure) {
    // Unreachable still: sending would fail as well, and say so.
    await session.reads.refresh(chatId, { onlyLastPage: true }).catch(() => undefined);
    confirmSend(session, chatId);
    if (turn.isAccepted) return {};
  }
  const status = await session.poll.findOtherAnswer(chatId, isUnsure);
  return status && { status };
}

/** The one stream of a chat. */
export const openConnection = (
  session: ChatSession,
  turn: Turn,
  options: StreamStartOptions,
  request: StreamRequest,
  after: string | undefined,
): ChatStreamConnection => {
  const outcome = new ConnectionOutcome(session);
  const connection = new ChatStreamConnection(session, turn, options, request, after, outcome);
  limitConnections(session, connection);
  return connection;
};
