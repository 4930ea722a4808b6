import { useEffect, useEffectEvent } from 'react';
import { MIN_AWAY_MS, onReturn } from './on-return';

export const EVERY_RETURN = 0;

/**
 * Refreshes data when the user returns to the window.
 * @param minIntervalMs minimum time between two refreshes; `null` disables them
 */
export function useOnReturn(refresh: () => unknown, minIntervalMs: number | null = MIN_AWAY_MS): void {
  const callback = useEffectEvent(refresh);
  useEffect(
    () => (minIntervalMs === null ? undefined : onReturn(() => void callback(), minIntervalMs)),
    [minIntervalMs],
  );
}
