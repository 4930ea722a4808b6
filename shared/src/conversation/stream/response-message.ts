import type { ChatMessage, MessageId } from '../types';
import { mergeInterrupts } from '../messages/merge-interrupts';
import { longerText } from '../messages/merge-server-message';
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

/** Whether the answer has failed or was withdrawn; its text must not return. */
export const isWithdrawn = (message: ChatMessage): boolean =>
  message.type === 'ERROR' || message.type === 'VIOLATION';

/** Merges the answer's record, which the service sends again when a stream is resumed. Received content stays. */
export function mergeResponseMessage(local: ChatMessage, received: Partial<ChatMessage>): ChatMessage {
  const merged: ChatMessage = {
    ...local,
    ...received,
    status: longerText(local.status, received.status),
    message: longerText(local.message, received.message),
    thinking_seconds: received.thinking_seconds || local.thinking_seconds || 0,
    thinking: local.thinking ?? received.thinking ?? true,
  };
  const preview = longerText(local.report_preview_markdown, received.report_preview_markdown);
  if (preview) merged.report_preview_markdown = preview;
  const interrupts = mergeInterrupts(local.interrupts, received.interrupts);
  if (interrupts) merged.interrupts = interrupts;
  if (local.actions && local.actions.length > (received.actions?.length ?? 0)) merged.actions = local.actions;
  if (local.report_key && !received.report_key) merged.report_key = local.report_key;
  if (local.report_name && !received.report_name) merged.report_name = local.report_name;
  return merged;
}
