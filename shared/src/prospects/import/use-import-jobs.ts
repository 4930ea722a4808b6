import { useEffect } from 'react';
import { useReading, type Reading } from '@/core/reading';
import { onReturn } from '@/platform/on-return';
import { getProspectCompanyImportJobs } from '../data/calls/import';
import type { ProspectImportJob } from '../data/import-job';
import { importJobView } from './jobs';

const AGAIN_AFTER_MS = 5000;

/** The latest uploads. Read again while one of them is being parsed, and when the user comes back to the window. */
export function useImportJobs(): Reading<ProspectImportJob[]> {
  const jobs = useReading(['prospect-imports'], () => getProspectCompanyImportJobs());
  const { retry } = jobs;
  const isParsing = jobs.data?.some((job) => importJobView(job).tone === 'parsing') ?? false;
  useEffect(() => {
    const readAgain = () => {
      if (document.hasFocus()) void retry();
    };
    const stopLooking = onReturn(readAgain);
    const timer = isParsing ? setInterval(readAgain, AGAIN_AFTER_MS) : undefined;
    return () => {
      stopLooking();
      clearInterval(timer);
    };
  }, [retry, isParsing]);
  return jobs;
}
