import { createStore } from 'zustand/vanilla';
import { defineSimpleStore } from '@/platform/simple-store';
import { jsonRequest, publicCall } from '../http/api-call';
import { ensureSessionHandoffReady } from '../session/handoff';
import { isHandoffSessionActive } from '../session/handoff-record';

type Meta = Record<string, unknown>;

/**
 * Signed in or not, an event is sent; what the service answers does not matter. Who only looks at an account does not use
 * it, and would be told that this is refused.
 */
export async function postEventTracking(key: string, meta?: Meta | null): Promise<void> {
  await ensureSessionHandoffReady();
  if (isHandoffSessionActive()) return;
  await publicCall('/event-tracking', jsonRequest('POST', { key, meta: meta ?? null }));
}

export function trackEvent(key: string, meta?: Meta | null): void {
  void postEventTracking(key, meta);
}

export interface EventTrackingContextValue {
  trackEvent(key: string, meta?: Meta | null): void;
  /** Sends only the first event of each dedupe key, so that a redrawn element is counted once. */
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
