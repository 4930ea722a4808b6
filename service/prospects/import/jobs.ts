import type { ProspectImportCommitResult } from '@/prospects/data/import-job';
import { ACCOUNTS } from '../../account/seed';
import { DAY, defineData, HOUR, MINUTE, SECOND, type World } from '../../core';
import { MARKETS, type Market } from '../markets';
import { distinctName } from '../invent';
import type { ImportRow } from './read-companies';

export type CommitResult = Required<ProspectImportCommitResult>;

/** Uploaded files and the companies found in them. */
export const newJob = (id: number, user_id: string, files: string[], created_at: string) => ({
  id,
  user_id,
  files,
  created_at,
  companies: [] as ImportRow[],
  isUnreadable: false,
  /** Results by the client's batch id, so that a repeated commit returns the same result. */
  results: {} as Record<string, CommitResult>,
});
export interface ImportJob extends ReturnType<typeof newJob> {
  summary?: CommitResult;
  /** For older jobs without counts of the remaining rows. */
  isUncounted?: boolean;
}

const QUEUE_TIME = 1.5 * SECOND;
const READING_TIME = 5 * SECOND;
const LIFETIME = 7 * DAY;

export const isRemaining = ({ imported, skipped }: ImportRow): boolean => !imported && !skipped;
export const remainingOf = ({ companies }: ImportJob): number => companies.filter(isRemaining).length;

export function stateOf(world: World, job: ImportJob): string {
  const age = world.clock.now() - Date.parse(job.created_at);
  if (age < QUEUE_TIME) return 'queued';
  if (age < QUEUE_TIME + READING_TIME) return 'running';
  if (age > LIFETIME) return 'expired';
  if (job.isUnreadable) return 'failed';
  if (!job.companies.length) return 'empty';
  if (job.isUncounted) return 'committed';
  const remaining = remainingOf(job);
  if (!remaining) return 'all_imported';
  return remaining < job.companies.length ? 'partial' : 'done';
}

const invented = (count: number, from: number, more: Partial<ImportRow> = {}): ImportRow[] =>
  Array.from({ length: count }, (_, index) => {
    const market = MARKETS[(from + index) % MARKETS.length] as Market;
    const display_name = distinctName(market, from + index);
    const domain = `fair${from + index}.example`;
    const company = { display_name, domain, website_url: `https://${domain}`, country_code: market.code };
    const email_addresses = [`info@${domain}`];
    return { row_no: index + 1, ...company, industry: '照明进口与批发', email_addresses, ...more };
  });

/** One job for each state, except those that last only seconds. */
export const importJobs = defineData('prospect-imports', ({ ago }): ImportJob[] => {
  const job = (id: number, file: string, age: number, more: Partial<ImportJob> = {}): ImportJob => ({
    ...newJob(id, ACCOUNTS.complete.user_id, [file], ago(age)),
    ...more,
  });
  const imported = invented(6, 700, { imported: true });
  const summary = { created: 6, filled: 0, skipped: 0, charged: 6, remaining_count: 0, all_imported: true };
  return [
    job(1, '广交会名片.xlsx', 20 * MINUTE, { companies: invented(18, 600) }),
    job(2, '老客户.csv', 5 * HOUR, {
      companies: [...imported, ...invented(4, 720)].map((row, index) => ({ ...row, row_no: index + 1 })),
      summary: { ...summary, remaining_count: 4, all_imported: false },
    }),
    job(3, '展会客户.xlsx', DAY, { companies: imported, summary }),
    job(4, '备忘录.json', 2 * DAY),
    job(5, '扫描件.xlsx', 3 * DAY, { isUnreadable: true }),
    job(6, '去年询盘.tsv', 5 * DAY, { companies: imported, summary, isUncounted: true }),
    job(7, '旧名单.csv', 9 * DAY, { companies: invented(5, 740) }),
  ];
});
