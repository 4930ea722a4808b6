import { apiCall, readList, sendChange, type ApiResult } from '@/core/http';
import { anyRecord, flag, idOrText, listOf, number, record, text } from '@/core/http/read-record';
import { isHandoffSessionActive } from '@/core/session';
import { numberOrZero } from '@/platform/read-value';

export type InboxMessageId = number | string;

/** A message of the service to the user. Missing fields count as empty. */
export interface InboxMessage {
  id: InboxMessageId;
  /** "general" for news of the service, which link to no page. */
  category?: string | null;
  event_key?: string | null;
  approval_state?: string | null;
  is_read?: boolean;
  title?: string | null;
  body?: string | null;
  description?: string | null;
  agent_id?: number | null;
  agent_avatar_url?: string | null;
  /** An address inside the client. */
  deep_link?: string | null;
  created_at?: string | null;
  payload?: Record<string, unknown> | null;
}

interface InboxList {
  items: InboxMessage[];
  total: number;
  unread_count: number;
  /** Messages that have not yet raised a system notification. */
  unnotified_items: InboxMessage[];
}

const readMessages = listOf(
  record<InboxMessage>(
    {
      id: idOrText,
      category: text,
      event_key: text,
      approval_state: text,
      is_read: flag,
      title: text,
      body: text,
      description: text,
      agent_id: number,
      agent_avatar_url: text,
      deep_link: text,
      created_at: text,
      payload: anyRecord,
    },
    { required: ['id'] },
  ),
);

export async function listInboxMessages({
  status = 'all',
  page = 1,
  pageSize = 20,
}: { status?: 'unread' | 'read' | 'all'; page?: number; pageSize?: number } = {}): Promise<
  ApiResult<InboxList>
> {
  const query = { status, page, page_size: pageSize };
  const response = await apiCall<{ data?: Record<keyof InboxList, unknown> }>('/inbox/messages', {}, query);
  return readList(response, ({ data }) => ({
    items: readMessages(data?.items),
    total: numberOrZero(data?.total),
    unread_count: numberOrZero(data?.unread_count),
    unnotified_items: readMessages(data?.unnotified_items) ?? [],
  }));
}

/** Marks messages; does nothing while another user's account is viewed. */
async function mark(as: 'read' | 'notified', body: object): Promise<ApiResult> {
  if (isHandoffSessionActive()) return { data: undefined, status: 200 };
  return sendChange('POST', `/inbox/messages/mark-${as}`, body, 'repeatable');
}
export const markInboxMessagesRead = (
  body: { ids: readonly InboxMessageId[] } | { all_unread: true },
): Promise<ApiResult> => mark('read', body);
export const markInboxMessagesNotified = (ids: readonly InboxMessageId[]): Promise<ApiResult> =>
  mark('notified', { ids });
