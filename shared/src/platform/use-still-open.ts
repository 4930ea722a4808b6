import { useCallback, useEffect, useRef } from 'react';

/** Tells a request that ends late whether its dialog or page is still there; a newer one is none of its business. */
export function useStillOpen(): () => boolean {
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => void (isOpen.current = false);
  }, []);
  return useCallback(() => isOpen.current, []);
}
