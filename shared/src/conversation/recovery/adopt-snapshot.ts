import { parseJsonObject } from '@/platform/json-object';
import type { ChatId, ChatMessage } from '../types';
import { findLastMessageIndex } from '../messages/find-message';
import { mergeInterrupts } from '../messages/merge-interrupts';
import { hasSameContent } from '../messages/same-content';
import type { PartialSnapshot } from './stream-status';

/** Adds a snapshot's report to the actions if it is missing. An existing key or name is kept. */
function upsertReportAction(actions: string[] | undefined, snapshot: PartialSnapshot): string[] | undefined {
  const { report_key: key, report_name: name, report_preview_markdown: preview } = snapshot;
  if (!preview && !key && !snapshot.report_generating) return actions;
  const list = actions ?? [];
  const index = list.findIndex((text) => parseJsonObject(text)?.['type'] === 'report');
  const existing = parseJsonObject(list[index]) ?? {
    index: snapshot.report_anchor_index ?? 0,
    type: 'report',
  };
  const text = JSON.stringify({
    ...existing,
    key: existing['key'] || key || '',
    name: existing['name'] || name || '',
  });
  return index < 0 ? [...list, text] : list.with(index, text);
}

/** The fields of the answer's report. An existing key or name is kept. */
function mergeReport(base: ChatMessage, snapshot: PartialSnapshot): Partial<ChatMessage> {
  const report_key = base.report_key || snapshot.report_key;
  const report_name = base.report_name || snapshot.report_name;
  const report_preview_markdown = snapshot.report_preview_markdown ?? '';
  return {
    ...(report_preview_markdown || base.report_preview_markdown ? { report_preview_markdown } : {}),
    ...(report_name ? { report_name } : {}),
    ...(report_key ? { report_key } : {}),
    // A report has a key once it is complete.
    ...(report_key || snapshot.report_generating ? { report_generating: !report_key } : {}),
  };
}

/**
 * Merges the service's copy of a running answer into the messages. Only for a copy newer than the local one:
 * it is complete up to its last frame, so it replaces the local text, and the stream can continue after that
 * frame.
 */
export function mergePartialSnapshotIntoMessages(
  messages: ChatMessage[],
  snapshot: PartialSnapshot,
  chatId: ChatId,
): ChatMessage[] {
  const id = snapshot.assistant_message_id;
  if (!id) return messages;
  const index = findLastMessageIndex(messages, id);
  const base: ChatMessage = messages[index] ?? { id, type: 'SYSTEM', message: '', status: '' };
  if (base.type !== 'SYSTEM') return messages;

  const interrupts = mergeInterrupts(base.interrupts, snapshot.interrupts ?? undefined);
  const actions = upsertReportAction(base.actions, snapshot);
  const adopted: ChatMessage = {
    ...base,
    ...(Number(chatId) > 0 ? { chat_id: Number(chatId) } : {}),
    message: snapshot.message ?? '',
    status: snapshot.status ?? '',
    ...mergeReport(base, snapshot),
    ...(snapshot.tool_text ? { tool_text: snapshot.tool_text, tool_generating: true } : {}),
    ...(interrupts?.length ? { interrupts } : {}),
    ...(actions ? { actions } : {}),
  };
  if (index >= 0 && hasSameContent(adopted, base)) return messages;
  const running = { ...adopted, thinking: true, isGenerating: true };
  return index < 0 ? [...messages, running] : messages.with(index, running);
}
