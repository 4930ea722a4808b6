import { useEffect } from 'react';
import { useStoredReading } from '@/core/reading';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import type { ProspectTag } from '../data/tag';
import { useCustomerContext } from '../store/store';

/** Short, because users who see no tags would create existing ones again. */
const RETRY_MS = 3000;

/** Whether the store's tags are known. An empty list may also mean that they have not been read yet. */
export const useAreTagsKnown = (): boolean =>
  useCustomerContext((state) => state.tags.length > 0 || state.areTagsRead);

/** The store's tags for `Loaded`. */
export function useTagsReading() {
  const tags = useCustomerContext((state) => state.tags);
  const areKnown = useAreTagsKnown();
  const hasFailed = useCustomerContext((state) => state.tagsFailed);
  const refresh = useCustomerContext((state) => state.refreshTags);
  return useStoredReading(areKnown ? tags : null, !areKnown && hasFailed, refresh);
}

/** Returns the store's tags. Until they are known, reads them repeatedly. */
export function useAllTags(): readonly ProspectTag[] {
  const tags = useCustomerContext((state) => state.tags);
  const { state, retry } = useTagsReading();
  const isMissing = state === 'loading' || state === 'failed';
  useEffect(() => {
    if (isMissing) void retry();
  }, [isMissing, retry]);
  useRepeatedly(retry, isMissing ? RETRY_MS : null);
  return tags;
}
