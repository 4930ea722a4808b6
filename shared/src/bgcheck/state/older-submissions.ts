import { unansweredRequests } from '@/core/http/unanswered-requests';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';

const KEY = 'sw.checks.handed_in';
const STORED_MS = 30 * 24 * 60 * 60 * 1000;

interface OlderSubmission {
  token: string;
  /** As JSON: the user, then source, upload and companies. */
  work: string;
}

/**
 * Takes over the submissions without a response that versions up to 1.5.131 have stored, so that they are still recognized. Can be
 * removed in February 2027, when all have expired.
 */
export function adoptOlderSubmissions(): void {
  const text = readItemSync('localStorage', KEY);
  if (!text) return;
  writeItemSync('localStorage', KEY, null);
  try {
    for (const { token, work } of [JSON.parse(text) as OlderSubmission | OlderSubmission[]].flat()) {
      const [user, [, , companies]] = JSON.parse(work) as [
        string,
        [string, string, { company_name: string }[]],
      ];
      if (!Array.isArray(companies)) continue;
      const names = companies.map(({ company_name: name }) => name);
      unansweredRequests.begin(`checks ${user}`, names, { token, user, ms: STORED_MS });
    }
  } catch (error) {
    console.warn('[Checks] Unreadable older submissions:', error);
  }
}
