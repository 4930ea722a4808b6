import { apiCall, jsonRequest } from './api-call';
import { ApiFailure, type ApiResult } from './api-result';

/** Public documents and pinned chats. */
export interface DocumentationRecord {
  content?: string;
  [field: string]: unknown;
}

/** Throws when the service refuses or cannot be reached. */
export async function getLatestDocumentationByKey(key: string): Promise<DocumentationRecord | undefined> {
  const result = await apiCall<{ data?: DocumentationRecord } | null>(
    '/documentation',
    {},
    { key },
    'web',
    false,
    undefined,
    true,
  );
  if (result.error) throw new ApiFailure(result);
  return result.data?.data;
}

export const pinChat = (chatId: number | string, pinned: boolean): Promise<ApiResult> =>
  apiCall(`/chats/${encodeURIComponent(chatId)}/pin`, jsonRequest('PUT', { is_pinned: pinned }));
