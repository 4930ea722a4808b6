import { useEffect, useRef, useState } from 'react';

/** Moving on from one tooltip to the next shows it without a new delay. */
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
