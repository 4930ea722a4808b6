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
export const longerText = (local: string | null | undefined, incoming: string | null | undefined): string =>
  (local?.length ?? 0) > (incoming?.length ?? 0) ? (local ?? '') : (incoming ?? '');

/** Merges the service's copy of a message into the local one, keeping what only the client has. */
export function mergeServerMessage(incoming: ChatMessage, local: ChatMessage): ChatMessage {
  const fields: Record<string, unknown> = {
    ...incoming,
    message: longerText(local.message, incoming.message),
  };
  const merged = {
    status: longerText(local.status, incoming.status),
    report_preview_markdown: longerText(local.report_preview_markdown, incoming.report_preview_markdown),
    files: mergeChatMessageFilesPreferOrigin(incoming.files, local.files),
  };
  // Fields missing on both sides stay missing, or an unchanged message would count as changed.
  for (const [name, value] of Object.entries(merged))
    if (value.length || name in incoming) fields[name] = value;
  for (const name of KEPT_WHEN_ABSENT) if (!(name in incoming) && name in local) fields[name] = local[name];
  for (const name of KEPT_WHEN_EMPTY) if (name in local) fields[name] = incoming[name] ?? local[name];
  if (!incoming.quotes && local.quotes) fields['quotes'] = local.quotes;
  if ((local.actions?.length ?? 0) > (incoming.actions?.length ?? 0)) fields['actions'] = local.actions;
  if (!incoming.thinking_seconds && local.thinking_seconds)
    fields['thinking_seconds'] = local.thinking_seconds;
  return fields as unknown as ChatMessage;
}
