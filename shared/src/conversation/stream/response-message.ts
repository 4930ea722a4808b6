import type { ChatMessage, MessageId } from '../types';
import { mergeInterrupts } from '../messages/merge-interrupts';
import { longerText } from '../messages/merge-server-messages';
import type { Frame } from './frame';

/** Creates an answer without content. */
export const newAnswer = (id: MessageId, { chatId, at }: Frame): ChatMessage => ({
  id,
  chat_id: chatId,
  type: 'SYSTEM',
  message: '',
  status: '',
  created_at: at,
  thinking_seconds: 0,
  thinking: false,
});

/** Whether the service has withdrawn the answer; its text must not return. */
export const isWithdrawn = (message: ChatMessage): boolean =>
  message.type === 'ERROR' || message.type === 'VIOLATION';

/**
 * Merges the answer's record, which the service sends again when a stream is resumed. Received content stays.
 */
export function mergeResponseMessage(held: ChatMessage, sent: Partial<ChatMessage>): ChatMessage {
  const { report_preview_markdown: _preview, ...merged } = { ...held, ...sent };
  const preview = longerText(held.report_preview_markdown, sent.report_preview_markdown);
  const hasAllActions = sent.actions && sent.actions.length >= (held.actions?.length ?? 0);
  const actions = hasAllActions ? sent.actions : held.actions;
  const interrupts = mergeInterrupts(held.interrupts, sent.interrupts);
  return {
    ...merged,
    status: longerText(held.status, sent.status),
    message: longerText(held.message, sent.message),
    ...(actions ? { actions } : {}),
    ...(interrupts ? { interrupts } : {}),
    ...(preview ? { report_preview_markdown: preview } : {}),
    ...(held.report_key && !sent.report_key ? { report_key: held.report_key } : {}),
    ...(held.report_name && !sent.report_name ? { report_name: held.report_name } : {}),
    thinking_seconds: sent.thinking_seconds || held.thinking_seconds || 0,
    thinking: held.thinking ?? sent.thinking ?? true,
  };
}
