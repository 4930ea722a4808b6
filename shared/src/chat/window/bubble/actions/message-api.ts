import { sendChange, type ApiResult } from '@/core/http';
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
  sendChange('POST', '/feedbacks/message', { message_id: Number(id), ...feedback }, 'once');

export const deleteMessages = (chatId: number, ids: readonly string[]): Promise<ApiResult> =>
  sendChange('DELETE', `/chats/${chatId}/messages`, null, 'repeatable', {
    query: { message_ids: ids.join(',') },
  });
