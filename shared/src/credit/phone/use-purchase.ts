import { useEffect, useState, useSyncExternalStore } from 'react';
import { useCrossPlatformEvent } from '@/platform/events';
import type { IosIapService } from '@/platform/phone-services';

/** After this time the dialog can be closed even if the purchase is still pending. */
const CLOSE_TIMEOUT_MS = 2 * 60_000;

/**
 * A purchase in the App Store. It is complete when the service has credited it, not when the App Store has charged
 * it.
 */
export function usePurchase(appStore: IosIapService, onBought: () => void) {
  /** Whether a purchase of this dialog is not credited yet. */
  const [isPending, setPending] = useState(false);
  // Also true for a purchase that was started in an earlier dialog.
  const isInFlight = useSyncExternalStore(appStore.subscribe, () => appStore.isPurchaseInFlight);
  const isSettling = isPending || isInFlight;
  const [isTimedOut, setTimedOut] = useState(false);
  useEffect(() => {
    if (!isSettling) return;
    const timer = setTimeout(() => setTimedOut(true), CLOSE_TIMEOUT_MS);
    return () => {
      clearTimeout(timer);
      setTimedOut(false);
    };
  }, [isSettling]);

  // The assistant's answers emit the same event, so it counts only during a purchase.
  useCrossPlatformEvent('credit_done', () => {
    if (!isPending) return;
    setPending(false);
    onBought();
  });

  return {
    isSettling,
    mayClose: !isSettling || isTimedOut,
    /** Returns the error if the purchase failed. */
    async buy(purchase: () => Promise<void>): Promise<unknown> {
      setPending(true);
      try {
        await purchase();
        return undefined;
      } catch (error) {
        setPending(false);
        return error ?? new Error('The purchase did not go through');
      }
    },
  };
}
