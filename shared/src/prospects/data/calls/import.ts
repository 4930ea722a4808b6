import { isRecord } from '@/platform/is-record';
import { sendChange, type ApiResult } from '@/core/http';
import { enumText, flag, listOf, number, record, recordWithoutNulls, text } from '@/core/http/read-record';
import { uploadTimeout } from '@/core/timeouts';
import type {
  ProspectImportCommitPreview,
  ProspectImportCommitResult,
  ProspectImportCompany,
  ProspectImportJob,
  ProspectImportPreview,
} from '../import-job';
import { parsed, readData, request } from './request';

/** Uploads files and returns the job that parses them. */
export function startProspectCompanyImport(files: readonly File[]): Promise<ApiResult<{ job_id: string }>> {
  const body = new FormData();
  for (const file of files) body.append('files', file, file.name);
  const names = files.map(({ name }) => name).join('/');
  return sendChange(
    'POST',
    '/prospect/companies/import/preview',
    body,
    {
      isCostly: false,
      read: getProspectCompanyImportJobs,
      idsOf: (jobs) => jobs.map(({ job_id }) => job_id),
      find: (jobs, isNew) => jobs.find((job) => isNew(job.job_id) && job.files?.join('/') === names),
    },
    {
      ...parsed(
        recordWithoutNulls<{ job_id: string }>({ job_id: text }, { required: ['job_id'] }),
        '未获取到解析任务，请稍后重试',
      ),
      timeoutMs: uploadTimeout(files),
    },
  );
}

const readFee = recordWithoutNulls<ProspectImportCommitPreview>({
  created: number,
  filled: number,
  skipped: number,
  points: number,
  balance: number,
  affordable: flag,
});
const readResult = recordWithoutNulls<ProspectImportCommitResult>({
  created: number,
  filled: number,
  skipped: number,
  charged: number,
  remaining_count: number,
  all_imported: flag,
});

export const getProspectCompanyImportPreview = async (
  jobId: string,
): Promise<ApiResult<ProspectImportPreview>> =>
  readData(
    await request(`/companies/import/preview/${encodeURIComponent(jobId)}`),
    (data) =>
      isRecord(data) ? { ...data, ...('summary' in data && { summary: readResult(data['summary']) }) } : null,
    '解析结果为空，请重新上传',
  );

/** Returns the effect and the price of importing these companies. */
export const previewProspectCompanyImportCommit = (
  job_id: string,
  companies: readonly ProspectImportCompany[],
): Promise<ApiResult<ProspectImportCommitPreview>> =>
  sendChange(
    'POST',
    '/prospect/companies/import/commit/preview',
    { job_id, companies },
    'bestEffort',
    // If the price is missing, the import must not be offered as free.
    parsed((data) => {
      const fee = readFee(data);
      return fee && (fee.points ?? fee.created) !== undefined ? fee : null;
    }, '这次没能核对导入结果，请重试'),
  );

/** @param batchId stays the same when a failed import is retried, so that nothing is charged twice */
export const commitProspectCompanyImport = (
  companies: readonly ProspectImportCompany[],
  jobId?: string,
  batchId?: string,
): Promise<ApiResult<ProspectImportCommitResult>> =>
  sendChange(
    'POST',
    '/prospect/companies/import/commit',
    { companies, job_id: jobId?.trim() || undefined, batch_id: batchId?.trim() || undefined },
    'repeatable',
    // If all counts are missing, the result is unknown.
    parsed((data) => {
      const result = readResult(data);
      return result && (result.created ?? result.filled ?? result.skipped) !== undefined ? result : null;
    }, '导入结果为空，请刷新列表确认'),
  );

const readJobs = listOf(
  record<ProspectImportJob>(
    {
      job_id: text,
      state: enumText,
      files: listOf(text),
      created_at: text,
      entity_count: number,
      imported_count: number,
      remaining_count: number,
      commit_summary: readResult,
    },
    { required: ['job_id'] },
  ),
);
const IMPORT_JOBS_LIMIT = 20;
/** The latest uploads, newest first. */
export const getProspectCompanyImportJobs = async (
  limit = IMPORT_JOBS_LIMIT,
): Promise<ApiResult<ProspectImportJob[]>> =>
  readData(
    await request('/companies/import/jobs', {}, { limit }),
    (data) => readJobs(isRecord(data) ? data['jobs'] : undefined),
    '导入记录读取失败，请稍后重试',
  );
