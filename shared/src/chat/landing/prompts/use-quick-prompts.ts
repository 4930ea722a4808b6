import { useEffect, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { useEventTracking } from '@/core/tracking';
import { onReturn } from '@/platform/on-return';
import { EventTrackingKeys } from '../event-tracking-keys';
import { fetchQuickPromptConfig, fetchQuickPromptItems, type QuickPromptItem } from './api';

interface Batch {
  items: QuickPromptItem[];
  /** Number of batches loaded so far. */
  batchNumber: number;
  /** True after the first request has ended, also without prompts. */
  isSettled: boolean;
}

async function firstBatch() {
  const config = await fetchQuickPromptConfig();
  if (config.error !== undefined) return config;
  return config.data.quick_prompt_enabled === true ? fetchQuickPromptItems() : { ...config, data: [] };
}

/**
 * Loads the quick prompts and the next batches. Failures are only logged: the chat is complete without suggestions, which
 * the service can also switch off. If the first batch fails, it is read again when the user returns. Guests get prompts about
 * other goods than their own, so the first batch is also read again after they sign in.
 */
export function useQuickPrompts() {
  const [batch, setBatch] = useState<Batch>({ items: [], batchNumber: 0, isSettled: false });
  const [isRefreshing, setRefreshing] = useState(false);
  const { trackEvent, trackLayoutEvent } = useEventTracking();
  const showBatch = (items: QuickPromptItem[]) =>
    setBatch(({ batchNumber }) => ({ items, batchNumber: batchNumber + 1, isSettled: true }));

  const userId = useAuthContext((state) => state.authData?.userId);
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    let isUnmounted = false;
    let stopWaiting: (() => void) | undefined;
    void firstBatch().then((response) => {
      if (isUnmounted) return;
      if (response.error === undefined) return showBatch(response.data);
      setBatch((empty) => ({ ...empty, isSettled: true }));
      console.error('[PrebuiltPromptButtons] Failed to load quick prompts:', response.error);
      stopWaiting = onReturn(() => setAttempt((count) => count + 1));
    });
    return () => {
      isUnmounted = true;
      stopWaiting?.();
    };
  }, [attempt, userId]);

  useEffect(() => {
    for (const { id, title } of batch.items)
      trackLayoutEvent(`preset:${batch.batchNumber}:${id}`, EventTrackingKeys.PRESET_PROMPT_LAYOUT, {
        id,
        title,
      });
  }, [batch, trackLayoutEvent]);

  const refresh = async () => {
    if (isRefreshing) return;
    trackEvent(EventTrackingKeys.PRESET_PROMPT_REFRESH, { count: batch.items.length });
    setRefreshing(true);
    const response = await fetchQuickPromptItems();
    setRefreshing(false);
    if (response.error === undefined) showBatch(response.data);
    else console.error('[PrebuiltPromptButtons] Failed to refresh quick prompts:', response.error);
  };
  return { ...batch, isRefreshing, refresh };
}
