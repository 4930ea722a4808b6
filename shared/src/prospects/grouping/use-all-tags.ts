import { useEffect } from 'react';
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
    if (!isMissing) return;
    void refreshTags();
    const timer = setInterval(() => void refreshTags(), RETRY_MS);
    return () => clearInterval(timer);
  }, [isMissing, refreshTags]);
  return tags;
}
