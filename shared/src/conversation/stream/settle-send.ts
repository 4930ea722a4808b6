import { showGlobalErrorNotice } from '@/design/theme';
import type { ChatId, ChatInterrupt, ChatMessage, InterruptResumeValue } from '../types';
import type { ChatSession } from '../chat-session';
import { findLastMessageIndex, replaceAt } from '../messages/find-message';
import { hasInterruptResumeValue } from '../interrupts';
import type { Turn } from './turn';

export const NOT_SENT = '消息未发送成功，请重试';
const NOT_SHOWN = '演示加载失败';

/** In place of an error that the user has seen already or need not see. */
export const NO_NOTICE = Symbol('no notice');

/**
 * Marks the message as accepted if the stored messages contain it. Needed when the frame that confirms it was
 * lost with a connection.
 */
export function confirmIfStored({ messages, turns }: ChatSession, chatId: ChatId): void {
  const turn = turns.get(chatId);
  if (turn?.sent && !turn.isAccepted && isStored(messages.read(chatId), turn)) turn.settle(true);
}

/** Determines from the chat's messages whether the service has received the message. */
export function settleSend(
  session: ChatSession,
  chatId: ChatId,
  turn: Turn | undefined,
  refusal?: unknown,
): void {
  if (!turn?.sent || turn.isSettled) return;
  if (isStored(session.messages.read(chatId), turn)) turn.settle(true);
  else failSend(session, chatId, turn, refusal);
}

/**
 * Marks a message as failed because the service does not have it, or this is unknown. The user can send it
 * again. Messages of a demonstration are removed.
 * @param refusal the error to show; by default a general one, or none if the stream has already reported one
 */
export function failSend(
  session: ChatSession,
  chatId: ChatId,
  turn: Turn,
  refusal: unknown = turn.stage === 'refused' ? NO_NOTICE : undefined,
): void {
  if (!turn.sent) return;
  const { waitingMessageId, mode } = turn.sent;
  const messages = session.messages.read(chatId);
  turn.settle(false);
  const index = waitingMessageId ? findLastMessageIndex(messages, waitingMessageId) : -1;
  if (mode === 'replay') {
    // If sent again, it would be an ordinary message, which costs points.
    session.messages.change(chatId, (list) => list.filter((message) => message !== messages[index]));
    session.save(chatId);
    if (index >= 0 && refusal !== NO_NOTICE) showGlobalErrorNotice(refusal ?? {}, { fallback: NOT_SHOWN });
    return;
  }
  const hadFailed = messages[index]?.failed;
  session.messages.change(chatId, (list) =>
    replaceAt(list, index, (message) => ({
      ...message,
      waiting: false,
      failed: true,
      refusal: turn.refusal,
    })),
  );
  session.save(chatId);
  if (refusal === NO_NOTICE || hadFailed) return;
  const retry = index >= 0 ? { onRetry: () => session.resend(chatId, waitingMessageId ?? '') } : {};
  showGlobalErrorNotice(refusal ?? {}, { fallback: NOT_SENT, ...retry });
}

/** Whether the messages contain the service's copy of what was sent: a message, or the answer to a question. */
function isStored(messages: ChatMessage[], { sent, previousId }: Turn): boolean {
  // The service's copy replaces the local message, whose id then disappears.
  if (sent?.waitingMessageId) return findLastMessageIndex(messages, sent.waitingMessageId) < 0;
  if (sent?.resume_value && sent.message_id) {
    const asking = messages[findLastMessageIndex(messages, sent.message_id)];
    return isAnswerStored(asking?.interrupts ?? [], sent.resume_value);
  }
  // A message that its sender has not added to the chat.
  return messages.at(-1)?.id !== previousId;
}

function isAnswerStored(
  questions: readonly (ChatInterrupt | null)[],
  { resume_at }: InterruptResumeValue,
): boolean {
  const isAnyOpen = questions.some((question) => question && !hasInterruptResumeValue(question));
  // The open question may be the next one, asked after this answer.
  return !isAnyOpen || questions.some((question) => question?.resume_value?.resume_at === resume_at);
}
