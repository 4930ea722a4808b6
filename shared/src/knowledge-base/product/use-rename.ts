import { useCallback } from 'react';
import { isResponseLost } from '@/core/http/lost-response';
import { renameKnowledgeBase } from '../api/client';
import { failureText } from '../api/failure-text';
import { useKbOverview } from '../use-kb-overview';
import type { Work } from './use-work';

/** Gives the company another name; done once the page shows it. */
export function useRename({ refresh }: Work) {
  const { change } = useKbOverview(Infinity);
  return useCallback(
    async (name: string): Promise<{ ok: boolean; error?: string }> => {
      const answer = await renameKnowledgeBase(name);
      // Shown at once: reading the overview anew may fail.
      if (answer.success)
        change((now) => (now.binding ? { ...now, binding: { ...now.binding, displayName: name } } : now));
      const now = answer.success || isResponseLost(answer) ? await refresh() : undefined;
      if (answer.success || now?.binding?.displayName === name) return { ok: true };
      return { ok: false, error: failureText(answer, '改名失败，请稍后重试') };
    },
    [refresh, change],
  );
}
