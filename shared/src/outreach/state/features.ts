import { useEffect } from 'react';
import { createStore, useStore } from 'zustand';
import { useAuthContext } from '@/core/auth';
import { toUserMessage } from '@/core/errors';
import { getOutreachV2Features, normalizeOutreachV2Flags } from '../calls/features';
import { onReturn } from '@/platform/on-return';
import {
  OUTREACH_V2_FLAGS_OFF,
  type OutreachFeaturesSnapshot,
  type OutreachV2Flags,
} from '../model/features';

/** The user's feature flags. Loaded once and shared by all screens; off until loaded. */

const FAILED = '加载触达版本信息失败';
const GUEST_SNAPSHOT: OutreachFeaturesSnapshot = {
  identity: null,
  status: 'idle',
  flags: OUTREACH_V2_FLAGS_OFF,
  error: null,
};
const store = createStore<OutreachFeaturesSnapshot>(() => GUEST_SNAPSHOT);
let running: { identity: string; promise: Promise<void> } | null = null;

export const getOutreachFeaturesSnapshot = store.getState;
export const subscribeOutreachFeatures = (listener: () => void): (() => void) => store.subscribe(listener);

export function resetOutreachFeatures(): void {
  running = null;
  if (store.getState().identity !== null) store.setState(GUEST_SNAPSHOT, true);
}

async function load(identity: string, isCurrent: () => boolean): Promise<void> {
  store.setState({ identity, status: 'loading', flags: OUTREACH_V2_FLAGS_OFF, error: null }, true);
  const response = await getOutreachV2Features();
  // Another user may have signed in meanwhile.
  if (!isCurrent()) return;
  running = null;
  if (response.error === undefined)
    store.setState({ status: 'ready', flags: normalizeOutreachV2Flags(response.data) });
  else store.setState({ status: 'error', error: toUserMessage(response, { fallback: FAILED }).message });
}

/** Never rejects. `force` reloads. Concurrent callers share one request. */
export function ensureOutreachFeatures(identity: string, force = false): Promise<void> {
  const loaded = store.getState();
  if (!force && loaded.identity === identity && loaded.status === 'ready') return Promise.resolve();
  if (running?.identity === identity) return running.promise;
  const run: typeof running = { identity, promise: load(identity, () => running === run) };
  running = run;
  return run.promise;
}

interface OutreachV2Features {
  flags: OutreachV2Flags;
  /** While true, a disabled flag has no meaning yet. */
  loading: boolean;
  error: string | null;
  formV2Enabled: boolean;
  workbenchEnabled: boolean;
  dashboardV2Enabled: boolean;
  emailRecordsEnabled: boolean;
  quickStartEnabled: boolean;
  refresh: () => Promise<void>;
}
export function useOutreachV2Features(): OutreachV2Features {
  const identity = useAuthContext(({ authData }) => authData?.userId) || null;
  const { flags, status, error } = useStore(store);
  useEffect(() => {
    if (identity === null) resetOutreachFeatures();
    else void ensureOutreachFeatures(identity);
  }, [identity]);
  const hasFailed = status === 'error';
  // Retries when the user returns to the window: without the flags, an assistant's settings open in the older form, which may refuse
  // to save them.
  useEffect(
    () =>
      identity !== null && hasFailed ? onReturn(() => void ensureOutreachFeatures(identity)) : undefined,
    [identity, hasFailed],
  );
  return {
    flags,
    loading: identity !== null && status !== 'ready' && status !== 'error',
    error,
    formV2Enabled: flags.form_v2,
    workbenchEnabled: flags.workbench,
    dashboardV2Enabled: flags.dashboard_v2,
    emailRecordsEnabled: flags.email_records,
    quickStartEnabled: flags.quick_start,
    refresh: async () => {
      if (identity !== null) await ensureOutreachFeatures(identity, true);
    },
  };
}
