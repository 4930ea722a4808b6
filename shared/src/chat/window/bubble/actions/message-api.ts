import { apiCall, jsonRequest, type ApiResult } from '@/core/http';
import { missingAsDeleted } from '@/core/http/lost-response';
import type { MessageId } from '@/conversation/types';

/** Reasons for a dislike. */
export const FEEDBACK_TAGS = [
  { label: '信息不全', value: 'INCOMPLETE' },
  { label: '虚假信息', value: 'FAKE' },
  { label: '没有帮助', value: 'UNHELPFUL' },
  { label: '其他', value: 'OTHER' },
] as const;
export type FeedbackTag = (typeof FEEDBACK_TAGS)[number]['value'];

export type Feedback =
  | { type: 'LIKE'; tag: 'OTHER' }
  | { type: 'DISLIKE'; tag: FeedbackTag; description: string };

/** Only the status 200 means success. */
export const sendFeedback = (id: MessageId, feedback: Feedback): Promise<ApiResult> =>
  apiCall('/feedbacks/message', jsonRequest('POST', { message_id: Number(id), ...feedback }));

export const deleteMessages = async (chatId: number, ids: readonly string[]): Promise<ApiResult> =>
  missingAsDeleted(
    await apiCall(`/chats/${chatId}/messages`, { method: 'DELETE' }, { message_ids: ids.join(',') }),
  );
