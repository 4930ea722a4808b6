import { WEB_API_BASE_URL, type ApiResult } from '@/core/http';
import { getGlobalAuthTokenStorage } from '@/core/session/global-token-store';
import { notSent } from './request';

export interface ProspectExportFile {
  data: ArrayBuffer;
  contentType: string;
  filename?: string | undefined;
}

const XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** The name in a "Content-Disposition", as it stands there when it cannot be decoded. */
export function readFilename(disposition: string | null): string | undefined {
  const name = /filename\*=UTF-8''([^;]+)|filename="?([^";]+)/i.exec(disposition ?? '');
  const written = name?.[1] ?? name?.[2];
  try {
    return written && decodeURIComponent(written);
  } catch {
    return written;
  }
}

/** Fetches companies as a spreadsheet. */
export async function exportProspectCompanies(
  ids: readonly number[],
): Promise<ApiResult<ProspectExportFile>> {
  if (!ids.length) return notSent('请选择需要导出的公司');
  try {
    const token = await getGlobalAuthTokenStorage().getAccessToken();
    const query = new URLSearchParams({ company_basic_ids: ids.join(',') });
    const answer = await fetch(`${WEB_API_BASE_URL}/prospect/companies/export?${query}`, {
      headers: token ? { Authorization: `Bearer ${token}` } : {},
    });
    const { status, headers } = answer;
    if (!answer.ok) return { error: `请求失败 (${status})`, status };
    return {
      data: {
        data: await answer.arrayBuffer(),
        contentType: headers.get('Content-Type') || XLSX,
        filename: readFilename(headers.get('Content-Disposition')),
      },
      status,
    };
  } catch (failure) {
    console.error('exportProspectCompanies error:', failure);
    return notSent('网络错误，请稍后重试');
  }
}
