import { apiCall, readBody, type ApiResult } from '@/core/http';
import { getSharingFileByKey } from '@/team/sharing/api';

const getContent = (report: { content?: string } | undefined): string | undefined =>
  typeof report?.content === 'string' ? report.content : undefined;

const getBackgroundCheckReportContent = async (key: string): Promise<ApiResult<string>> =>
  readBody(
    await apiCall<{ data?: { content?: string } }>('/background-check/reports/content', {}, { key }),
    ({ data }) => getContent(data),
  );

/** Reads the text of a stored report. */
export const readReport = async (key: string, mode: 'normal' | 'sharing'): Promise<ApiResult<string>> =>
  mode === 'sharing'
    ? readBody(await getSharingFileByKey(key), getContent)
    : getBackgroundCheckReportContent(key);
