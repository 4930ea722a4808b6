import { useEffect } from 'react';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import type { ProspectTag } from '../data/tag';
import { useCustomerContext } from '../store/store';

/** Whoever finds none makes those anew that exist. */
const RETRY_MS = 3000;

/** The store's tags. There always are some of the system: without any, reading them has failed and is tried again. */
export function useAllTags(): readonly ProspectTag[] {
  const tags = useCustomerContext((state) => state.tags);
  const refreshTags = useCustomerContext((state) => state.refreshTags);
  const isMissing = !tags.length;
  useEffect(() => {
    if (isMissing) void refreshTags();
  }, [isMissing, refreshTags]);
  useRepeatedly(refreshTags, isMissing ? RETRY_MS : null);
  return tags;
}
