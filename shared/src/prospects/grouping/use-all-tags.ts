import { useEffect } from 'react';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import type { ProspectTag } from '../data/tag';
import { useCustomerContext } from '../store/store';

/** Short, because users who see no tags would create existing ones again. */
const RETRY_MS = 3000;

/** Returns the store's tags. Reads them again until that has succeeded, unless some are remembered. */
export function useAllTags(): readonly ProspectTag[] {
  const tags = useCustomerContext((state) => state.tags);
  const refreshTags = useCustomerContext((state) => state.refreshTags);
  const isMissing = useCustomerContext((state) => !state.tags.length && !state.areTagsRead);
  useEffect(() => {
    if (isMissing) void refreshTags();
  }, [isMissing, refreshTags]);
  useRepeatedly(refreshTags, isMissing ? RETRY_MS : null);
  return tags;
}
