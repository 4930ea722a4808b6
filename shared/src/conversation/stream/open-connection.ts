import type { StreamRequest } from '@/core/http/stream-reader';
import { isUnsent, markFirst } from '../messages/unsent-messages';
import type { ChatId, ChatMessage } from '../types';
import type { ChatSession } from '../chat-session';
import type { StreamStatus } from '../recovery/stream-status';
import type { StreamStartOptions } from '../stream-state';
import { ChatStreamConnection } from './connection';
import { ConnectionOutcome } from './connection-outcome';
import { limitConnections } from './limit-connections';
import { isReceivedFromElsewhere } from './send-once';
import { confirmSend } from './settle-send';
import type { Turn } from './turn';

export { followWindows } from './send-once';
export { resend } from './resend';
export { stopAnswer } from './stop-answer';

/** Whether a message can be sent, or why not: the service already has it, or another answer is running. */
type SendCheck = 'send' | 'alreadyReceived' | { otherAnswer: StreamStatus };

/** Whether the service may have none of the messages, and one of them is not marked accordingly. */
const mayBeFirst = (messages: ChatMessage[]) =>
  messages.every(isUnsent) && messages.some(({ isFirst }) => !isFirst);

/**
 * Checks whether a message can be sent. It must not be sent while an answer is running that this client did not
 * start or has lost track of, because the message would end that answer.
 *
 * @param isOutcomeUnknown whether the service received the previous message is unknown. If this message is the
 * same one again and the service has it, it must not be sent and charged twice
 */
export async function checkBeforeSending(
  session: ChatSession,
  turn: Turn,
  chatId: ChatId,
  isOutcomeUnknown: boolean,
): Promise<SendCheck> {
  if (await isReceivedFromElsewhere(session, turn, chatId)) return 'alreadyReceived';
  if (turn.sent?.opensChat) return 'send';
  if (isOutcomeUnknown) {
    // If this fails, sending fails too and reports the error.
    await session.loader.refresh(chatId, { onlyLastPage: true }).catch(() => undefined);
    // Sets `turn.isAccepted` if the stored messages contain the message.
    confirmSend(session, chatId);
    if (turn.isAccepted) return 'alreadyReceived';
  }
  const otherAnswer = await session.poll.findOtherAnswer(chatId, isOutcomeUnknown);
  if (otherAnswer) return { otherAnswer };
  if (
    mayBeFirst(session.messages.read(chatId)) &&
    (await session.loader.refresh(chatId).then(mayBeFirst, () => false))
  )
    markFirst(session.messages, chatId);
  return 'send';
}

/** Opens a chat's stream, which continues after the frame `lastEventId`. */
export const openConnection = (
  session: ChatSession,
  turn: Turn,
  options: StreamStartOptions,
  request: StreamRequest,
  lastEventId: string | undefined,
): ChatStreamConnection => {
  const outcome = new ConnectionOutcome(session);
  const connection = new ChatStreamConnection(session, turn, options, request, lastEventId, outcome);
  limitConnections(session, connection);
  return connection;
};
