import { useEffect, useRef } from 'react';

/**
 * The press on the dimmed page that closes an overlay. For `delay` ms after opening it does nothing, so that the
 * second half of the double-click that opened the overlay cannot close it.
 */
export function useBackdropPress(open: boolean, delay: number, onPress: (() => void) | undefined) {
  const openedAt = useRef(0);
  useEffect(() => {
    openedAt.current = performance.now();
  }, [open, delay]);
  return () => {
    if (open && (delay <= 0 || performance.now() - openedAt.current >= delay)) onPress?.();
  };
}
