import { useEffect, useEffectEvent } from 'react';
import { AWAY_MS, onReturn } from './on-return';

/**
 * Reads again what a screen shows when the user comes back to it.
 * @param restMs so long after the last time at the earliest; with `null` not at all
 */
export function useOnReturn(read: () => unknown, restMs: number | null = AWAY_MS): void {
  const look = useEffectEvent(read);
  useEffect(() => (restMs === null ? undefined : onReturn(() => void look(), restMs)), [restMs]);
}
