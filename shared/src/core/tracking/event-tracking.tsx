import { createStore } from 'zustand/vanilla';
import { defineSimpleStore } from '@/platform/simple-store';
import { sendChange } from '../http/change';
import { ensureSessionHandoffReady } from '../session/handoff';
import { isHandoffSessionActive } from '../session/handoff-record';

type Meta = Record<string, unknown>;

/**
 * Sends a usage event, also for guests; the response is ignored. View sessions are read-only and are not
 * tracked: the service would refuse the event, and the user would see that.
 */
export async function postEventTracking(key: string, meta?: Meta | null): Promise<void> {
  await ensureSessionHandoffReady();
  if (isHandoffSessionActive()) return;
  await sendChange('POST', '/event-tracking', { key, meta: meta ?? null }, 'bestEffort', { isPublic: true });
}

export function trackEvent(key: string, meta?: Meta | null): void {
  void postEventTracking(key, meta);
}

interface EventTrackingContextValue {
  trackEvent(key: string, meta?: Meta | null): void;
  /** Sends only the first event of each dedupe key, so that re-rendered elements are counted once. */
  trackLayoutEvent(dedupeKey: string, key: string, meta?: Meta | null): void;
  resetLayoutDedupe(): void;
}

function createTrackingStore() {
  const seen = new Set<string>();
  return createStore<EventTrackingContextValue>(() => ({
    trackEvent,
    trackLayoutEvent(dedupeKey, key, meta) {
      if (seen.has(dedupeKey)) return;
      seen.add(dedupeKey);
      trackEvent(key, meta);
    },
    resetLayoutDedupe: () => seen.clear(),
  }));
}

const EventTrackingContext = defineSimpleStore(
  'EventTrackingProvider',
  'useEventTracking',
  createTrackingStore,
);
export const EventTrackingProvider = EventTrackingContext.Provider;
export const useEventTracking = EventTrackingContext.useContext;
