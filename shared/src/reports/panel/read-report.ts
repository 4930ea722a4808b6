import { apiCall, readBody, type ApiResult } from '@/core/http';

const textOf = (report: { content?: string } | undefined): string | undefined =>
  typeof report?.content === 'string' ? report.content : undefined;

/** The text of a stored report. */
export async function readReport(key: string, mode: 'normal' | 'sharing'): Promise<ApiResult<string>> {
  if (mode === 'sharing') {
    const path = key.split('/').map(encodeURIComponent).join('/');
    const address = `/sharing/file/${path}`;
    return readBody(await apiCall<{ content?: string }>(address, {}, null, 'web', false, null, true), textOf);
  }
  return readBody(
    await apiCall<{ data?: { content?: string } }>('/background-check/reports/content', {}, { key }),
    ({ data }) => textOf(data),
  );
}
