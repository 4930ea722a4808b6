import { useEffect, useState, useSyncExternalStore } from 'react';
import { useCrossPlatformEvent } from '@/platform/events';
import type { IosIapService } from '@/platform/phone-services';

/** Nobody is kept in front of a purchase of which nothing is heard any more. */
const PATIENCE_MS = 2 * 60_000;

/** One purchase in the phone's store. It has ended when the service has credited it, not when the store has the money. */
export function usePurchase(store: IosIapService, onBought: () => void) {
  const [isPending, setPending] = useState(false);
  const isInFlight = useSyncExternalStore(store.subscribe, () => store.isPurchaseInFlight);
  const isSettling = isPending || isInFlight;
  const [hasTakenLong, setTakenLong] = useState(false);
  useEffect(() => {
    if (!isSettling) return;
    const timer = setTimeout(() => setTakenLong(true), PATIENCE_MS);
    return () => {
      clearTimeout(timer);
      setTakenLong(false);
    };
  }, [isSettling]);

  // Answers of the assistant raise the same event: it is about this purchase only while there is one.
  useCrossPlatformEvent('credit_done', () => {
    if (!isPending) return;
    setPending(false);
    onBought();
  });

  return {
    isSettling,
    mayClose: !isSettling || hasTakenLong,
    /** Gives what kept it from going through. */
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
