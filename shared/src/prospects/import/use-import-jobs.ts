import { useCallback } from 'react';
import { loadedData, useReading, type Reading } from '@/core/reading';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { EVERY_RETURN, useOnReturn } from '@/platform/use-on-return';
import { getProspectCompanyImportJobs } from '../data/calls/import';
import type { ProspectImportJob } from '../data/import-job';
import { importJobView } from './jobs';

const IMPORT_JOBS_POLL_MS = 5000;

/** The latest uploads, refreshed while one is being parsed and when the user returns to the window. */
export function useImportJobs(): Reading<ProspectImportJob[]> {
  const jobs = useReading(['prospect-imports'], () => getProspectCompanyImportJobs());
  const { retry } = jobs;
  const isParsing = loadedData(jobs)?.some((job) => importJobView(job).tone === 'parsing') ?? false;
  const refresh = useCallback(async () => {
    if (document.hasFocus()) await retry();
  }, [retry]);
  useOnReturn(refresh, EVERY_RETURN);
  useRepeatedly(refresh, isParsing ? IMPORT_JOBS_POLL_MS : null);
  return jobs;
}
