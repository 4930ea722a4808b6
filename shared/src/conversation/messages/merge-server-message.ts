import type { ChatMessage } from '../types';
import { mergeChatMessageFilesPreferOrigin } from './merge-message-files';

/**
 * Fields set by the client. The local value is kept if the service does not send the field. `thinking` and `isGenerating` are not
 * kept: an answer without them is finished.
 */
const KEPT_WHEN_ABSENT = [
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
const STREAMED_TEXTS = ['message', 'status', 'report_preview_markdown'] as const;

/** Returns the longer text; the service's text if both have the same length. */
export const longerText = (local: string | null | undefined, incoming: string | null | undefined): string =>
  (local?.length ?? 0) > (incoming?.length ?? 0) ? (local ?? '') : (incoming ?? '');

/** Merges the service's copy of a message into the local one, keeping what only the client has. */
export function mergeServerMessage(incoming: ChatMessage, local: ChatMessage): ChatMessage {
  const merged: Record<string, unknown> = { ...incoming };
  for (const name of KEPT_WHEN_ABSENT) if (!(name in incoming) && name in local) merged[name] = local[name];
  for (const name of KEPT_WHEN_EMPTY) if (name in local) merged[name] = incoming[name] ?? local[name];
  if (!incoming.quotes && local.quotes) merged['quotes'] = local.quotes;
  if (!incoming.thinking_seconds && local.thinking_seconds)
    merged['thinking_seconds'] = local.thinking_seconds;
  if ((local.actions?.length ?? 0) > (incoming.actions?.length ?? 0)) merged['actions'] = local.actions;

  // Fields missing on both sides stay missing, or an unchanged message would count as changed.
  const files = mergeChatMessageFilesPreferOrigin(incoming.files, local.files);
  if (files.length || 'files' in incoming) merged['files'] = files;
  const isFinished = !incoming.thinking && !incoming.isGenerating;
  for (const name of STREAMED_TEXTS) {
    // The service's text of a finished answer corrects anything duplicated or missed during streaming.
    const text = (isFinished && incoming[name]) || longerText(local[name], incoming[name]);
    if (text || name in incoming) merged[name] = text;
  }
  return merged as unknown as ChatMessage;
}
