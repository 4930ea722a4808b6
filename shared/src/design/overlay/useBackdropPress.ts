import { useEffect, useRef } from 'react';

/**
 * Returns the handler for presses on the backdrop. It ignores presses for `delay` ms after opening, so that the second
 * click of a double click does not close the overlay.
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
