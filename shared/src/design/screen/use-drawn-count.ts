import { useEffect, useState } from 'react';

/** Fills a window, and is drawn fast enough for the user not to notice. */
const STEP = 16;

/** How many items of a list to draw now: the first at once, the others step by step, since drawing all would block the window. */
export function useDrawnCount(total: number): number {
  const [count, setCount] = useState(STEP);
  useEffect(() => {
    if (count >= total) return undefined;
    const timer = setTimeout(() => setCount(count + STEP));
    return () => clearTimeout(timer);
  }, [count, total]);
  return Math.min(count, total);
}
