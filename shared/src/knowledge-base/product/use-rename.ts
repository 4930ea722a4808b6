import { useCallback } from 'react';
import { renameKnowledgeBase } from '../api/client';
import { failureText } from '../api/failure-text';
import type { Work } from './use-work';

/** Gives the company another name; done once the page shows it. */
export const useRename = ({ refresh }: Work) =>
  useCallback(
    async (name: string): Promise<{ ok: boolean; error?: string }> => {
      const answer = await renameKnowledgeBase(name);
      if (!answer.success) return { ok: false, error: failureText(answer, '改名失败，请稍后重试') };
      await refresh();
      return { ok: true };
    },
    [refresh],
  );
