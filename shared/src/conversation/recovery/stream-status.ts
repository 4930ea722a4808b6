import { apiCall, readBody, type ApiResult } from '@/core/http';
import type { ChatId, ChatInterrupt, MessageId } from '../types';

/** The service's copy of an answer that is still being produced. */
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
  /** The last frame that the texts include. */
  last_event_id?: string | null;
}
export interface StreamStatus {
  active: boolean;
  active_message_id?: MessageId | null;
  last_event_id?: string | null;
  partial_snapshot?: PartialSnapshot | null;
}

interface Limit {
  timeLimit?: number;
}

/** Whether the service is answering in this chat now. */
export async function readStreamStatus(chatId: ChatId, limit: Limit = {}): Promise<ApiResult<StreamStatus>> {
  return readBody(
    await apiCall<{ data?: StreamStatus | null }>(`/chats/${chatId}/stream-status`, limit),
    ({ data }) => data,
  );
}
/** The same; null when it cannot be read. */
export async function fetchChatStreamStatus(chatId: ChatId, limit?: Limit): Promise<StreamStatus | null> {
  const { data, error } = await readStreamStatus(chatId, limit);
  return error === undefined ? data : null;
}
