import { useEffect, useState } from 'react';

/** Whether an element is mounted: while it is open, and for `closeMs` afterwards to fade out. */
export function usePresence(open: boolean, closeMs: number): boolean {
  const [isClosing, setClosing] = useState(false);
  const [wasOpen, setWasOpen] = useState(open);
  if (wasOpen !== open) {
    setWasOpen(open);
    setClosing(!open);
  }

  useEffect(() => {
    if (!isClosing) return;
    const timer = setTimeout(() => setClosing(false), closeMs);
    return () => clearTimeout(timer);
  }, [isClosing, closeMs]);

  return open || isClosing;
}
