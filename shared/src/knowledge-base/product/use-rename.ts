import { useCallback } from 'react';
import { renameKnowledgeBase } from '../api/client';
import { failureText } from '../api/failure-text';
import { useKbOverview } from '../use-kb-overview';
import type { TaskRunner } from './use-task-runner';

/** Returns a function that renames the company and updates the overview. */
export function useRename({ refresh }: TaskRunner) {
  const { change } = useKbOverview(Infinity);
  return useCallback(
    async (name: string): Promise<{ ok: boolean; error?: string }> => {
      const response = await renameKnowledgeBase(name);
      if (!response.success) return { ok: false, error: failureText(response, '改名失败，请稍后重试') };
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
