import { useCallback, useEffect, useState } from 'react';
import { useAutoPopupSlot } from '@/routing/navigation-ui';

const MAX_RESERVED_MS = 5000;

/**
 * Reserves the gift's turn among the automatic dialogs until its code has loaded, or for a limited time.
 * Returns a function that releases it.
 */
export function useReserveGiftTurn(isOffered: boolean): () => void {
  const [isReleased, setReleased] = useState(false);
  const release = useCallback(() => setReleased(true), []);
  useEffect(() => {
    const timer = setTimeout(release, MAX_RESERVED_MS);
    return () => clearTimeout(timer);
  }, [release]);
  useAutoPopupSlot('member_gift', isOffered && !isReleased);
  return release;
}
