import { withWaitingNotice } from '@/core/http/waiting-notice';
import type { ChatSession } from '../chat-session';
import { isUnsent, markFirst } from '../messages/unsent-messages';
import { arrivesLate } from '../recovery/read-stored';
import type { StreamStatus } from '../recovery/stream-status';
import type { ChatId, ChatMessage } from '../types';
import type { ChatStream } from './chat-streams';
import { openConnection } from './open-connection';
import { registerSend } from './send-once';
import { confirmIfStored, failSend } from './settle-send';
import type { Turn } from './turn';

export const STILL_ANSWERING = '当前对话还在回复，请稍后重试';

/** What was going on in the chat when the user pressed "send". */
interface Before {
  /** A request to stop the previous answer, which would end the next one if it came later. */
  stop: Promise<unknown> | undefined;
  /** Whether it is unknown if the service has received the previous message, or this one at an earlier attempt. */
  isOutcomeUnknown: boolean;
}

/** Sends the message of a stream, unless the service already has it or is still answering another one. */
export async function sendMessage(session: ChatSession, stream: ChatStream, before: Before): Promise<void> {
  const { options, turn } = stream;
  const { chatId, mode, waitingMessageId } = options;
  const { recovery, streams, turns } = session;
  const isNewMessage = waitingMessageId && mode !== 'replay';
  const obstacle = isNewMessage ? await findObstacle(session, turn, chatId, before.isOutcomeUnknown) : null;
  await before.stop;
  if (!obstacle) return openConnection(session, stream);
  if (!streams.isCurrent(stream)) return;
  streams.close(chatId);
  if (obstacle === 'received') return void recovery.recoverChatStream(chatId);
  failSend(session, chatId, turn, { description: STILL_ANSWERING });
  turns.remove(chatId);
  void recovery.recoverChatStream(chatId, { status: obstacle });
}

/**
 * Returns why a message must not be sent, if there is a reason:
 * - "received": the service has it already and would charge it twice.
 * - the status of another answer that the service is writing. The message would end it.
 */
async function findObstacle(
  session: ChatSession,
  turn: Turn,
  chatId: ChatId,
  isOutcomeUnknown: boolean,
): Promise<'received' | StreamStatus | null> {
  const { loader, poll } = session;
  if (await hasArrivedBefore(session, turn, chatId)) return 'received';
  if (turn.sent?.opensChat) return null;
  if (isOutcomeUnknown) {
    // This message may be the previous one again. If reading fails, sending fails too and reports the error.
    await loader.tryRefresh(chatId, { onlyLastPage: true });
    confirmIfStored(session, chatId);
    if (turn.isAccepted) return 'received';
  }
  const otherAnswer = await poll.findOtherAnswer(chatId, isOutcomeUnknown);
  if (!otherAnswer) await markIfFirst(session, chatId);
  return otherAnswer;
}

/** Waits for earlier copies of the message that are still under way, and returns whether one has arrived. */
async function hasArrivedBefore(session: ChatSession, turn: Turn, chatId: ChatId): Promise<boolean> {
  const { isRepeated, forget } = registerSend(turn, chatId);
  if (!isRepeated) return false;
  if (await withWaitingNotice(() => arrivesLate(session, chatId, turn))) return true;
  // Still unknown, since the service cannot be reached: sending fails too, and reports the error.
  if (turn.stage === 'late') return false;
  forget();
  // Another window that has waited for the same copy may be sending the next one now.
  return hasArrivedBefore(session, turn, chatId);
}

const areAllUnsent = (messages: ChatMessage[]) => messages.every(isUnsent);

/**
 * If a chat is empty at the service, stores that its messages are the first ones. If their outcome becomes unknown, their
 * copies are then found by their place.
 */
async function markIfFirst(session: ChatSession, chatId: ChatId): Promise<void> {
  const { loader, messages } = session;
  const local = messages.read(chatId);
  const areMarked = local.every(({ after }) => after === null);
  if (areMarked || !areAllUnsent(local)) return;
  // The service may have messages that are missing here.
  const isEmptyAtService = await loader.refresh(chatId).then(areAllUnsent, () => false);
  if (!isEmptyAtService) return;
  markFirst(messages, chatId);
  session.save(chatId);
}
