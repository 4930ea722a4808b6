import { useEffect } from 'react';
import type { ProspectTag } from '../data/tag';
import { useCustomerContext } from '../store/store';

/** The store's tags. There always are some of the system: without any, reading them has failed and is tried again. */
export function useAllTags(): readonly ProspectTag[] {
  const tags = useCustomerContext((state) => state.tags);
  const refreshTags = useCustomerContext((state) => state.refreshTags);
  const isMissing = !tags.length;
  useEffect(() => {
    if (isMissing) void refreshTags();
  }, [isMissing, refreshTags]);
  return tags;
}
