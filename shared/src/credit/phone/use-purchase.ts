import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { useCrossPlatformEvent } from '@/platform/events';
import type { IosIapService } from '@/platform/phone-services';

/** After this time the dialog can be closed even if the purchase is still pending. */
const CLOSE_TIMEOUT_MS = 2 * 60_000;

/**
 * A purchase in the App Store. It is complete when the service has credited it, not when the App Store has charged
 * it.
 */
export function usePurchase(appStore: IosIapService, onBought: () => void) {
  /** This dialog's purchase, until it ends. `isCredited`: `credit_done` has arrived since its start. */
  const [pending, setPending] = useState<{ isCharged: boolean; isCredited: boolean } | null>(null);
  // Also true for a purchase that was started in an earlier dialog.
  const isInFlight = useSyncExternalStore(appStore.subscribe, () => appStore.isPurchaseInFlight);
  const isSettling = pending !== null || isInFlight;
  const [isTimedOut, setTimedOut] = useState(false);
  useEffect(() => {
    if (!isSettling) return;
    const timer = setTimeout(() => setTimedOut(true), CLOSE_TIMEOUT_MS);
    return () => {
      clearTimeout(timer);
      setTimedOut(false);
    };
  }, [isSettling]);

  // Other changes of the points emit the same event, so it counts only if the App Store charges the purchase.
  useCrossPlatformEvent('credit_done', () => setPending((now) => now && { ...now, isCredited: true }));
  const isComplete = pending !== null && pending.isCharged && pending.isCredited;
  const complete = useEffectEvent(onBought);
  useEffect(() => {
    if (isComplete) complete();
  }, [isComplete]);

  return {
    isSettling,
    mayClose: !isSettling || isTimedOut,
    /** Returns the error if the purchase failed. */
    async buy(purchase: () => Promise<void>): Promise<unknown> {
      setPending({ isCharged: false, isCredited: false });
      try {
        await purchase();
        setPending((now) => now && { ...now, isCharged: true });
        return undefined;
      } catch (error) {
        setPending(null);
        return error ?? new Error('The purchase did not go through');
      }
    },
  };
}
