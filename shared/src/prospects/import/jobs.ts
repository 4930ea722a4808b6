import { isRecord } from '@/platform/is-record';
import { listOrEmpty } from '@/platform/read-value';
import { formatUtcToLocal } from '@/platform/time';
import type {
  ProspectImportCommitResult,
  ProspectImportCompany,
  ProspectImportJob,
  ProspectImportPreview,
} from '../data/import-job';

/** Recent uploads (jobs): their state, and the stage that opens for each. */

interface ProspectImportJobView {
  tone: 'parsing' | 'failed' | 'expired' | 'imported' | 'partial' | 'ready';
  label: string;
  hint?: string;
  canOpen: boolean;
}

const closedView = (
  tone: ProspectImportJobView['tone'],
  label: string,
  hint?: string,
): ProspectImportJobView => ({ tone, label, hint, canOpen: false });
const EXPIRED = '任务已过期，请重新上传';

const importJobEntityCountText = (count: number | null | undefined): string =>
  `共识别到 ${typeof count === 'number' && Number.isFinite(count) ? Math.max(count, 0) : 0} 家公司`;

export function importJobView(job: ProspectImportJob): ProspectImportJobView {
  const { state = 'failed', remaining_count: remaining } = job;
  if (state === 'queued' || state === 'running') return closedView('parsing', '解析中');
  if (state === 'failed') return closedView('failed', '失败', '解析失败，可以重新上传这份文件');
  if (state === 'expired') return closedView('expired', '已过期', EXPIRED);
  const imported = Math.max(job.imported_count ?? 0, 0);
  // Older uploads were imported completely, without counts.
  const isUncounted = state === 'committed' && !imported && (remaining ?? null) === null;
  const open = { hint: importJobEntityCountText(job.entity_count), canOpen: true };
  if (isUncounted || state === 'all_imported' || remaining === 0)
    return { tone: 'imported', label: '已全部导入', ...open };
  if (imported > 0 || state === 'partial') return { tone: 'partial', label: '部分导入', ...open };
  if (state === 'done' || state === 'empty') return { tone: 'ready', label: '待导入', ...open };
  return closedView('failed', '失败', '这个任务的状态读不出来，请重新上传');
}

export function importJobFilesLabel(files: readonly string[] | null | undefined): string {
  const names = (files ?? []).map((name) => name.trim()).filter(Boolean);
  const [first = '未命名文件'] = names;
  return names.length > 1 ? `${first} 等 ${names.length} 个` : first;
}

/** Formats a time as "3 月 7 日 09:05" in local time; empty if it is invalid. */
export function formatImportJobTime(time: string | null | undefined): string {
  const [month, day, minute] = formatUtcToLocal(time, 'mm dd hh:MM').split(' ');
  return minute ? `${Number(month)} 月 ${Number(day)} 日 ${minute}` : '';
}

/** The current companies of a job. */
export interface ImportRows {
  jobId: string;
  companies: readonly ProspectImportCompany[];
  /** Number of companies not imported yet; null if unknown. */
  remaining: number | null;
}

export const rowsOfPreview = (jobId: string, preview: ProspectImportPreview): ImportRows => ({
  jobId,
  companies: listOrEmpty(preview.companies).filter(isRecord),
  remaining: preview.remaining_count ?? null,
});

/** The result of an import. */
export interface ImportOutcome {
  jobId: string;
  result: ProspectImportCommitResult;
  /** Number of companies not imported yet; null if unknown. */
  remaining: number | null;
}
/** The stages at which an upload can be opened again. */
export type OpenedStage = { name: 'preview'; rows: ImportRows } | ({ name: 'result' } & ImportOutcome);

/** Returns the stage for an upload that is opened again, or why it cannot be opened. */
export function stageOfJob(
  job: ProspectImportJob,
  preview: ProspectImportPreview,
): OpenedStage | { message: string } {
  switch (preview.state) {
    case 'done':
    case 'empty':
    case 'partial':
    case 'all_imported':
      return { name: 'preview', rows: rowsOfPreview(job.job_id, preview) };
    case 'committed': {
      const result = preview.summary ?? job.commit_summary;
      if (!result) return { message: '这次导入的提交结果读不到，请稍后再试' };
      const remaining = preview.remaining_count ?? result.remaining_count ?? job.remaining_count ?? null;
      return { name: 'result', jobId: job.job_id, result, remaining };
    }
    case 'failed':
      return { message: '这次解析失败了，请重新上传文件' };
    case 'expired':
      return { message: EXPIRED };
    default:
      return { message: '这个任务还在解析，稍后再来看' };
  }
}
