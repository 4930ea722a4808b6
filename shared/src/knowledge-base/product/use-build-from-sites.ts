import { useCallback } from 'react';
import { buildKnowledgeBase, KB_MAX_SITES } from '../api/client';
import { KB_ERROR_CODE_BUILD_IN_PROGRESS } from '../api/error-codes';
import { KB_SITE_LIMIT_TEXT } from '../sites/messages';
import { buildErrorMessage } from './build-refusal';
import type { TaskRunner } from './use-task-runner';

export const NO_SPACE = '档案空间已用完，暂时不能再整理或补充';
const KB_URL_REQUIRED_TEXT = '请填写要构建的官网地址';

/**
 * Returns a function that builds from web sites. It resolves to an error text, or null once the build is accepted.
 * @param boundUrl the current web site; empty for a first build
 */
export function useBuildFromSites(taskRunner: TaskRunner, isFull: boolean, boundUrl = '') {
  const { submit, expectTask, refresh, setIsProgressOpen } = taskRunner;
  return useCallback(
    async (addresses: readonly string[], budget?: number): Promise<string | null> => {
      const urls = addresses.map((url) => url.trim()).filter(Boolean);
      const [main] = urls;
      if (isFull) return NO_SPACE;
      if (!main) return KB_URL_REQUIRED_TEXT;
      if (urls.length > KB_MAX_SITES) return KB_SITE_LIMIT_TEXT;
      const response = await submit({
        mode: 'build',
        // Sites selected in the supplement dialog are sent as a list, even a single one.
        request: () => buildKnowledgeBase(main, budget, budget || urls.length > 1 ? urls : []),
        taskOf: (task) => task,
      });
      if (response.success) return null;
      if (response.errorCode === KB_ERROR_CODE_BUILD_IN_PROGRESS) {
        setIsProgressOpen(true);
        expectTask();
        await refresh();
      }
      return buildErrorMessage(response, boundUrl);
    },
    [submit, expectTask, refresh, setIsProgressOpen, isFull, boundUrl],
  );
}
