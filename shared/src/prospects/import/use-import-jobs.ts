import { useCallback } from 'react';
import { useReading, type Reading } from '@/core/reading';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { useOnReturn } from '@/platform/use-on-return';
import { getProspectCompanyImportJobs } from '../data/calls/import';
import type { ProspectImportJob } from '../data/import-job';
import { importJobView } from './jobs';

const IMPORT_JOBS_POLL_MS = 5000;

/** The latest uploads. Read again while one of them is being parsed, and when the user comes back to the window. */
export function useImportJobs(): Reading<ProspectImportJob[]> {
  const jobs = useReading(['prospect-imports'], () => getProspectCompanyImportJobs());
  const { retry } = jobs;
  const isParsing = jobs.data?.some((job) => importJobView(job).tone === 'parsing') ?? false;
  const readAgain = useCallback(async () => {
    if (document.hasFocus()) await retry();
  }, [retry]);
  useOnReturn(readAgain, 0);
  useRepeatedly(readAgain, isParsing ? IMPORT_JOBS_POLL_MS : null);
  return jobs;
}
