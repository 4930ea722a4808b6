import { showGlobalErrorNotice } from '@/design/theme';
import type { ChatId, ChatMessage } from '../types';
import type { ChatSession } from '../chat-session';
import { findLastMessage, replaceAt } from '../messages/find-message';
import { hasInterruptResumeValue } from '../interrupts';
import { notifySender, type Turn } from './turn';

const NOT_SENT = '消息未发送成功，请重试';
const NOT_SHOWN = '演示加载失败';

/** A refusal whose notice has been shown, or that needs none. */
export const ALREADY_SHOWN = Symbol('already told');

/**
 * The answer runs, so its question has arrived, though the frame that says so was lost with a connection: the sender
 * need not wait for it, nor send again.
 */
export function confirmSend({ messages, turns }: ChatSession, chatId: ChatId): void {
  const turn = turns.get(chatId);
  if (turn?.sent && !turn.isAccepted && isStored(messages.read(chatId), turn)) notifySender(turn, true);
}

/** After the stored messages were read: did the service take what was sent? */
export function settleSend(
  session: ChatSession,
  chatId: ChatId,
  turn: Turn | undefined,
  refusal?: unknown,
): void {
  if (!turn?.sent || turn.isAccepted) return;
  if (!turn.isOutcomeUnknown && isStored(session.messages.read(chatId), turn)) notifySender(turn, true);
  else failSend(session, chatId, turn, refusal);
}

/**
 * The service does not have what was sent, or nobody can tell. The message stays, marked as failed, and can be sent again
 * from there; a demonstration leaves nothing behind.
 */
export function failSend(
  session: ChatSession,
  chatId: ChatId,
  turn: Turn,
  refusal: unknown = turn.isRejected ? ALREADY_SHOWN : undefined,
): void {
  if (!turn.sent) return;
  const { waitingMessageId, mode } = turn.sent;
  const messages = session.messages.read(chatId);
  notifySender(turn, false);
  const at = waitingMessageId ? findLastMessage(messages, waitingMessageId) : -1;
  if (mode === 'replay') {
    // Sent again from there, it would be an ordinary question, which costs points.
    session.messages.change(chatId, (list) => list.filter((message) => message !== messages[at]));
    session.save(chatId);
    if (at >= 0 && refusal !== ALREADY_SHOWN) showGlobalErrorNotice(refusal ?? {}, { fallback: NOT_SHOWN });
    return;
  }
  const wasKnown = messages[at]?.failed;
  session.messages.change(chatId, (list) =>
    replaceAt(list, at, (message) => ({ ...message, waiting: false, failed: true })),
  );
  session.save(chatId);
  if (refusal === ALREADY_SHOWN || wasKnown) return;
  const retry = at >= 0 ? { onRetry: () => session.resend(chatId, waitingMessageId ?? '') } : {};
  showGlobalErrorNotice(refusal ?? {}, { fallback: NOT_SENT, ...retry });
}

function isStored(messages: ChatMessage[], { sent, previousId }: Turn): boolean {
  if (sent?.waitingMessageId) return findLastMessage(messages, sent.waitingMessageId) < 0;
  if (sent?.resume_value && sent.message_id) {
    const asked = messages[findLastMessage(messages, sent.message_id)]?.interrupts ?? [];
    const { resume_at } = sent.resume_value;
    // The message may have asked its next question by now.
    return (
      asked.some((interrupt) => interrupt?.resume_value?.resume_at === resume_at) ||
      asked.every((interrupt) => !interrupt || hasInterruptResumeValue(interrupt))
    );
  }
  return messages.at(-1)?.id !== previousId;
}
