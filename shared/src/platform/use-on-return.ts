import { useEffect } from 'react';
import { AWAY_MS, onReturn } from './on-return';

/** Reads again what a screen shows when the user comes back to it: `read` keeps its identity from drawing to drawing. */
export function useOnReturn(read: () => unknown, isDue = true): void {
  useEffect(() => (isDue ? onReturn(() => void read(), AWAY_MS) : undefined), [read, isDue]);
}
