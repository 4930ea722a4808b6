import { useEffect, useState } from 'react';

export const DOUBLE11_DISCOUNT_LABEL = '双11钜惠 最高立省2,133元';
const DOUBLE11_END = Date.parse('2026-11-11T23:59:59+08:00');
/** Browsers keep no longer timer. */
const LONGEST_WAIT_MS = 2_147_483_647;

/** Whether the promotion runs; ends at its moment without a reload. */
export function useDouble11PromoWindow(): boolean {
  const [isOpen, setOpen] = useState(() => Date.now() < DOUBLE11_END);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const wait = () => {
      const left = DOUBLE11_END - Date.now();
      if (left > 0) timer = setTimeout(wait, Math.min(left, LONGEST_WAIT_MS));
      else setOpen(false);
    };
    wait();
    return () => clearTimeout(timer);
  }, []);
  return isOpen;
}
