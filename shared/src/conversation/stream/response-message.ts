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
export function mergeResponseMessage(local: ChatMessage, received: Partial<ChatMessage>): ChatMessage {
  const { report_preview_markdown: _preview, ...merged } = { ...local, ...received };
  const preview = longerText(local.report_preview_markdown, received.report_preview_markdown);
  const hasAllActions = received.actions && received.actions.length >= (local.actions?.length ?? 0);
  const actions = hasAllActions ? received.actions : local.actions;
  const interrupts = mergeInterrupts(local.interrupts, received.interrupts);
  return {
    ...merged,
    status: longerText(local.status, received.status),
    message: longerText(local.message, received.message),
    ...(actions ? { actions } : {}),
    ...(interrupts ? { interrupts } : {}),
    ...(preview ? { report_preview_markdown: preview } : {}),
    ...(local.report_key && !received.report_key ? { report_key: local.report_key } : {}),
    ...(local.report_name && !received.report_name ? { report_name: local.report_name } : {}),
    thinking_seconds: received.thinking_seconds || local.thinking_seconds || 0,
    thinking: local.thinking ?? received.thinking ?? true,
  };
}
