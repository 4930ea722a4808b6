import { apiCall, sendChange, STORAGE_BASE_URL, type ApiResult } from '@/core/http';
import { buildPublicObjectUrl } from '@/core/http/object-paths';
import { isWebPage } from '@/core/http/web-page';
import { getGlobalAuthTokenStorage } from '@/core/session';
import { startTimeout, FILE_TIMEOUT_MS } from '@/core/timeouts';
import { textOrEmpty } from '@/platform/read-value';
import { recordOrUndefined } from '../api/result';

export type Rating = 'LIKE' | 'DISLIKE';
export interface ReportMeta {
  id: number;
  /** The file's key in the bucket "files". */
  key: string;
  name: string;
  chatId: string | null;
  feedbackType: Rating | null;
  isFavorite: boolean;
  url: string;
}
interface ReportFile {
  meta: ReportMeta;
  /** Markdown. */
  content: string;
}

export const rateReport = (file_id: number, type: Rating): Promise<ApiResult> =>
  sendChange('POST', '/feedbacks/file', { file_id, type, tag: 'OTHER' }, 'once');

export function readMeta(body: unknown): ReportMeta | null {
  const data = recordOrUndefined(recordOrUndefined(body)?.['data']);
  if (!data) return null;
  const { id, chat_id: chat, feedback_type: rating } = data;
  const key = textOrEmpty(data['key']);
  return {
    id: Number(id),
    key,
    name:
      textOrEmpty(recordOrUndefined(data['meta'])?.['file_name']).trim() ||
      key.split('/').at(-1) ||
      '未命名报告',
    chatId: typeof chat === 'string' || typeof chat === 'number' ? String(chat) : null,
    feedbackType: rating === 'LIKE' || rating === 'DISLIKE' ? rating : null,
    isFavorite: data['is_favorite'] === true,
    url: textOrEmpty(data['url']),
  };
}

const PUBLIC = '/object/public/';
const toAuthenticated = (url: string): string => url.replace(PUBLIC, '/object/authenticated/');

/**
 * The addresses to try, in order: the file in our storage, found by its key, and the address that the service has sent.
 * Each is tried with the session's token, which is only sent to our own storage, and as a public file.
 */
export function reportAddresses({ key, url }: Pick<ReportMeta, 'key' | 'url'>) {
  const publicUrl = buildPublicObjectUrl('files', key);
  const sentUrl = url.trim();
  const authenticatedUrl = sentUrl.includes(PUBLIC) ? toAuthenticated(sentUrl) : '';
  const all = [
    { url: toAuthenticated(publicUrl), withToken: true },
    { url: sentUrl, withToken: false },
    { url: authenticatedUrl.startsWith(`${STORAGE_BASE_URL}/`) ? authenticatedUrl : '', withToken: true },
    { url: publicUrl, withToken: false },
  ];
  return all.filter(
    (address, index) => address.url && all.findIndex((other) => other.url === address.url) === index,
  );
}

/** Returns null for any failure, so that the next address is tried. */
async function readText(url: string, token: string | null | undefined): Promise<string | null> {
  const timeout = startTimeout(FILE_TIMEOUT_MS);
  try {
    const headers = new Headers({ 'Content-Type': 'text/plain; charset=utf-8' });
    if (token) headers.set('Authorization', `Bearer ${token}`);
    const response = await fetch(url, { headers, signal: timeout.signal });
    return response.ok && !isWebPage(response.headers.get('content-type')) ? await response.text() : null;
  } catch {
    return null;
  } finally {
    timeout.stop();
  }
}

/** Reads a saved report with its text. The error is a text for the user. */
export async function readReportFile(fileId: string): Promise<ApiResult<ReportFile>> {
  const response = await apiCall(`/files/${encodeURIComponent(fileId)}`);
  const meta = response.error === undefined ? readMeta(response.data) : null;
  if (!meta)
    return {
      status: response.status,
      error: response.status === 404 ? '报告不存在或已删除' : '读取报告信息失败',
    };
  const token = await getGlobalAuthTokenStorage().getAccessToken();
  for (const { url, withToken } of reportAddresses(meta)) {
    const content = await readText(url, withToken ? token : null);
    if (content !== null) return { status: 200, data: { meta, content } };
  }
  return { status: 502, error: '报告正文读取失败，请稍后重试' };
}
