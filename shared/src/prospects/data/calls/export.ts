import type { ApiResult } from '@/core/http';
import { downloadNamedFile, type DownloadedFile } from '@/core/http/download-named-file';
import { EXTENSION_MIME_MAP } from '@/platform/mime';
import { localFailure } from './request';

export const exportProspectCompanies = async (ids: readonly number[]): Promise<ApiResult<DownloadedFile>> =>
  ids.length
    ? downloadNamedFile('/prospect/companies/export', { company_basic_ids: ids }, EXTENSION_MIME_MAP.xlsx)
    : localFailure('请选择需要导出的公司');
