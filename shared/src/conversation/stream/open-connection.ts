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
 * Checks whether a message must not be sent: because an unknown answer is still running (`status`), which the
 * message would end, or because the service already has this message.
 *
 * @param isOutcomeUnknown the outcome of the previous message is unknown. If the user sends the same one
 * again, the first answer is shown and paid for once
 */
export async function findObstacle(
  session: ChatSession,
  turn: Turn,
  chatId: ChatId,
  isOutcomeUnknown: boolean,
): Promise<{ status?: StreamStatus } | null> {
  if (isOutcomeUnknown) {
    // If this fails, sending fails too and reports the error.
    await session.reads.refresh(chatId, { onlyLastPage: true }).catch(() => undefined);
    confirmSend(session, chatId);
    if (turn.isAccepted) return {};
  }
  const status = await session.poll.findOtherAnswer(chatId, isOutcomeUnknown);
  return status && { status };
}

/** Opens a chat's stream. */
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
