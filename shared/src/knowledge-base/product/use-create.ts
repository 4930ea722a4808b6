import { useCallback } from 'react';
import { buildKnowledgeBase, KB_MAX_SITES } from '../api/client';
import { KB_ERROR_CODE_BUILD_IN_PROGRESS } from '../api/error-codes';
import { KB_SITE_LIMIT_TEXT } from '../sites/messages';
import { buildErrorMessage } from './build-refusal';
import type { Work } from './use-work';

export const NO_SPACE = '档案空间已用完，暂时不能再整理或补充';
export const KB_URL_REQUIRED_TEXT = '请填写要构建的官网地址';

/** Has web sites read. Gives why that was refused, or null once it is accepted. */
export function useCreate(work: Work, isFull: boolean, boundUrl: string) {
  const { submit, expect, refresh, setIsProgressOpen } = work;
  return useCallback(
    async (addresses: readonly string[], budget?: number): Promise<string | null> => {
      const urls = addresses.map((url) => url.trim()).filter(Boolean);
      const [main] = urls;
      if (isFull) return NO_SPACE;
      if (!main) return KB_URL_REQUIRED_TEXT;
      if (urls.length > KB_MAX_SITES) return KB_SITE_LIMIT_TEXT;
      const answer = await submit({
        mode: 'build',
        // What is chosen from a list stays one, even if it is short.
        send: () => buildKnowledgeBase(main, budget, budget || urls.length > 1 ? urls : []),
        taskOf: (task) => task,
      });
      if (answer.success) return null;
      if (answer.errorCode === KB_ERROR_CODE_BUILD_IN_PROGRESS) {
        setIsProgressOpen(true);
        expect();
        await refresh();
      }
      return buildErrorMessage(answer, boundUrl);
    },
    [submit, expect, refresh, setIsProgressOpen, isFull, boundUrl],
  );
}
