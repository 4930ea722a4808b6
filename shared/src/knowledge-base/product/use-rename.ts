import { useCallback } from 'react';
import { resolveOutcome } from '@/core/http/lost-response';
import { getKnowledgeBaseOverview, renameKnowledgeBase } from '../api/client';
import { failureText } from '../api/failure-text';
import type { KbOverview } from '../api/records';
import { useKbOverview } from '../use-kb-overview';
import type { TaskRunner } from './use-task-runner';

/** Returns a function that renames the company and updates the overview. */
export function useRename({ refresh }: TaskRunner) {
  const { change } = useKbOverview(Infinity);
  return useCallback(
    async (name: string): Promise<{ ok: boolean; error?: string }> => {
      const response = await renameKnowledgeBase(name);
      const { error } = await resolveOutcome<true, KbOverview>(
        response,
        getKnowledgeBaseOverview,
        ({ binding }) => binding?.displayName === name || undefined,
      );
      if (error !== undefined && !response.success)
        return { ok: false, error: failureText(response, '改名失败，请稍后重试') };
      // Applied at once, because reloading the overview may fail.
      change((current) =>
        current.binding ? { ...current, binding: { ...current.binding, displayName: name } } : current,
      );
      await refresh();
      return { ok: true };
    },
    [refresh, change],
  );
}
