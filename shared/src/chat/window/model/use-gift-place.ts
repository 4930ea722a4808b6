import { useCallback, useEffect, useState } from 'react';
import { useAutoPopupSlot } from '@/routing/navigation-ui';

const LONGEST_MS = 5000;

/**
 * A gift comes before notices, but its code arrives after theirs: until then, or for a moment at most, its place is kept
 * here. Gives what hands it over.
 */
export function useGiftPlace(isOffered: boolean): () => void {
  const [isOver, setOver] = useState(false);
  const handOver = useCallback(() => setOver(true), []);
  useEffect(() => {
    const timer = setTimeout(handOver, LONGEST_MS);
    return () => clearTimeout(timer);
  }, [handOver]);
  useAutoPopupSlot('member_gift', isOffered && !isOver);
  return handOver;
}
