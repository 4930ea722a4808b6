import { apiCall, readBody, type ApiResult } from '@/core/http';
import type { ChatId, ChatInterrupt, MessageId } from '../types';

/** The service's snapshot of a running answer. */
export interface PartialSnapshot {
  assistant_message_id?: MessageId | null;
  message?: string | null;
  status?: string | null;
  report_preview_markdown?: string | null;
  tool_text?: string | null;
  report_key?: string | null;
  report_name?: string | null;
  report_generating?: boolean;
  report_anchor_index?: number | null;
  interrupts?: (ChatInterrupt | null)[] | null;
  /** The last frame included in the texts. */
  last_event_id?: string | null;
}
export interface StreamStatus {
  active: boolean;
  active_message_id?: MessageId | null;
  last_event_id?: string | null;
  partial_snapshot?: PartialSnapshot | null;
}

/** Reads whether an answer is running in this chat. */
export async function readStreamStatus(
  chatId: ChatId,
  limit: { timeoutMs?: number } = {},
): Promise<ApiResult<StreamStatus>> {
  return readBody(
    await apiCall<{ data?: StreamStatus | null }>(`/chats/${chatId}/stream-status`, limit),
    ({ data }) => data,
  );
}
/** Like `readStreamStatus`, but returns null on errors. */
export async function fetchChatStreamStatus(chatId: ChatId): Promise<StreamStatus | null> {
  const { data, error } = await readStreamStatus(chatId);
  return error === undefined ? data : null;
}
