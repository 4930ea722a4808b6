import type { ChatMessage } from '../types';
import { mergeChatMessageFilesPreferOrigin } from './merge-message-files';

/** Fields set by the client. The local value is kept if the service does not send the field. */
const KEPT_WHEN_ABSENT = [
  'thinking',
  'isGenerating',
  'waiting',
  'tool_generating',
  'tool_text',
  'bind_needed',
  'report_generating',
  'report_markdown',
  'report_key',
  'report_name',
] as const;
/**
 * Fields sent at the end of the stream, before the service has stored them. The local value is kept if the
 * stored one is empty.
 */
const KEPT_WHEN_EMPTY = ['intent', 'kb_used', 'total_points', 'points_details'] as const;

/** Returns the longer text; the service's text if both have the same length. */
export const longerText = (held: string | null | undefined, sent: string | null | undefined): string =>
  (held?.length ?? 0) > (sent?.length ?? 0) ? (held ?? '') : (sent ?? '');

/** Merges the service's copy of a message into the local one, keeping what only the client has. */
export function mergeServerMessage(sent: ChatMessage, held: ChatMessage): ChatMessage {
  const fields: Record<string, unknown> = { ...sent, message: longerText(held.message, sent.message) };
  const joined = {
    status: longerText(held.status, sent.status),
    report_preview_markdown: longerText(held.report_preview_markdown, sent.report_preview_markdown),
    files: mergeChatMessageFilesPreferOrigin(sent.files, held.files),
  };
  // Fields missing on both sides stay missing, or an unchanged message would count as changed.
  for (const [name, value] of Object.entries(joined)) if (value.length || name in sent) fields[name] = value;
  for (const name of KEPT_WHEN_ABSENT) if (!(name in sent) && name in held) fields[name] = held[name];
  for (const name of KEPT_WHEN_EMPTY) if (name in held) fields[name] = sent[name] ?? held[name];
  if (!sent.quotes && held.quotes) fields['quotes'] = held.quotes;
  if ((held.actions?.length ?? 0) > (sent.actions?.length ?? 0)) fields['actions'] = held.actions;
  if (!sent.thinking_seconds && held.thinking_seconds) fields['thinking_seconds'] = held.thinking_seconds;
  return fields as unknown as ChatMessage;
}
