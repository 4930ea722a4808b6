import { useEffect, useRef, useState } from 'react';

/** Within this time after a tooltip was hidden, the next one shows without a delay. */
const NEIGHBOUR_MS = 250;
let lastHidden = Number.NEGATIVE_INFINITY;

export function useTooltipTimer(delay: number) {
  const [open, setOpen] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  return {
    open,
    show: () => {
      if (open) return;
      clearTimeout(timer.current);
      const wait = performance.now() - lastHidden < NEIGHBOUR_MS ? 0 : delay;
      timer.current = setTimeout(() => setOpen(true), wait);
    },
    hide: () => {
      clearTimeout(timer.current);
      if (open) lastHidden = performance.now();
      setOpen(false);
    },
  };
}
