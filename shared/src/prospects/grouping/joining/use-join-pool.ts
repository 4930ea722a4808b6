import { useCallback } from 'react';
import { showGlobalToast } from '@/design/theme';
import { enrollAndStartOutreach, joinSentences } from '@/outreach/enrolment/enrol';
import type { OutreachEnrollResult } from '@/outreach/enrolment/types';
import { OUTREACH_POOL_REFRESH_EVENT } from '@/outreach/events';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { CompanyOutreachAgent } from '../../data/company';
import { triggerProspectGroupCountsChanged } from '../../rules/group-counts';
import { mergeOutreachPoolIntoCompanies } from '../../rules/memberships';
import { useCustomerStore } from '../../store/store';

/** Longer than usual, because the text tells why some companies have not joined. */
const REFUSAL_DURATION_MS = 9000;

/**
 * Adds companies to an assistant's pool and starts outreach. Shows the result, followed by `hint`, and updates the
 * companies in every list.
 */
export function useJoinPool() {
  const store = useCustomerStore();
  return useCallback(
    async (
      pool: CompanyOutreachAgent,
      ids: readonly number[],
      hint?: string,
    ): Promise<OutreachEnrollResult> => {
      const result = await enrollAndStartOutreach(pool.id, ids);
      if (result.isAnyStarted) {
        const { changeLists } = store.getState();
        changeLists((list) => mergeOutreachPoolIntoCompanies(list, result.startedCompanyIds, pool));
        emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: pool.id });
      }
      // Even if no company was started: those that failed can still be in the pool.
      if (result.hasChangedPool) triggerProspectGroupCountsChanged();
      const text = joinSentences(result.message, hint);
      const haveAllJoined = result.startedCompanyIds.length === ids.length;
      showGlobalToast(text, result.tone, haveAllJoined ? undefined : REFUSAL_DURATION_MS);
      return result;
    },
    [store],
  );
}
