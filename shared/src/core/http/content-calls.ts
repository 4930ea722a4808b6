import { publicCall } from './api-call';
import type { ApiResult } from './api-result';
import { sendChange } from './change';
import { readBody } from './read-response';

/** A public document, such as the privacy policy. */
interface DocumentationRecord {
  content?: string;
  [field: string]: unknown;
}

export const getLatestDocumentationByKey = async (key: string): Promise<ApiResult<DocumentationRecord>> =>
  readBody(
    await publicCall<{ data?: DocumentationRecord }>('/documentation', { isAnonymous: true }, { key }),
    ({ data }) => data,
  );

export const pinChat = (chatId: number | string, pinned: boolean): Promise<ApiResult> =>
  sendChange('PUT', `/chats/${encodeURIComponent(chatId)}/pin`, { is_pinned: pinned }, 'repeatable');
