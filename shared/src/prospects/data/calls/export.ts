import type { ApiResult } from '@/core/http';
import { downloadFile, type DownloadedFile } from '@/core/http/download-file';
import { EXTENSION_MIME_MAP } from '@/platform/mime';
import { notSent } from './request';

/** Fetches companies as a spreadsheet. */
export const exportProspectCompanies = async (ids: readonly number[]): Promise<ApiResult<DownloadedFile>> =>
  ids.length
    ? downloadFile('/prospect/companies/export', { company_basic_ids: ids }, EXTENSION_MIME_MAP.xlsx)
    : notSent('请选择需要导出的公司');
