import { useEffect, useState } from 'react';
import type { StoreApi } from 'zustand';
import { ConfirmDialog } from '@/design/controls/modal';
import { getHostBridge } from '@/platform/host-bridge';
import type { UpdateProgressEvent, UpdateStatusEvent } from '@/platform/host-contract';
import { isRecord } from '@/platform/is-record';
import { openInstallerDownload } from './download-address';
import { cleanupForUpdateInstall } from './guest-surfaces';
import { mapUpdateErrorMessage, UNKNOWN_UPDATE_ERROR } from './update-error-text';
import { withFlags, type DesktopUpdateState, type UpdateFacts } from './update-state';

const NO_PROGRESS: UpdateProgressEvent = { percent: 0, transferred: 0, total: 0, bytesPerSecond: 0 };

type Store = StoreApi<DesktopUpdateState>;

function change(store: Store, changes: Partial<UpdateFacts>): void {
  store.setState((current) => withFlags({ ...current, ...changes }));
}

const textOf = (failure: unknown): string =>
  (failure instanceof Error && failure.message) || UNKNOWN_UPDATE_ERROR;

/** Asks all "beforeunload" listeners, because the host closes the page for an install without that event. */
const canClosePage = (): boolean => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));

async function install(store: Store): Promise<void> {
  const bridge = getHostBridge();
  if (!bridge) return;
  cleanupForUpdateInstall();
  change(store, { state: 'installing', deferred: false, error: null });
  // Ignored if the host has already reported the failure.
  const fail = (error: string) => {
    if (store.getState().state === 'installing') change(store, { state: 'error', error });
  };
  try {
    const { ok, error } = await bridge.invoke('app-update-install');
    if (!ok) fail(mapUpdateErrorMessage(error || UNKNOWN_UPDATE_ERROR));
  } catch (error) {
    fail(textOf(error));
  }
}

/** The user's actions for an update. */
const createActions = (store: Store, confirmClose: () => void): Partial<DesktopUpdateState> => ({
  openDownloadUrl: openInstallerDownload,

  installUpdate: async () => (canClosePage() ? install(store) : confirmClose()),

  async dismissReady() {
    change(store, { state: 'idle', deferred: true });
    try {
      await getHostBridge()?.invoke('app-update-defer-install');
    } catch (error) {
      console.error('[desktop-update] defer failed:', error);
    }
  },

  dismissError: () => change(store, { state: 'idle', error: null }),

  async retryUpdate() {
    const bridge = getHostBridge();
    if (!bridge) return openInstallerDownload();
    change(store, { state: 'checking', error: null, progress: null, readyVersion: null });
    try {
      const { ok, error } = await bridge.invoke('app-update-check');
      // The host also sends the error as an event.
      if (!ok) console.error('[desktop-update] check failed:', error);
    } catch (error) {
      change(store, { state: 'error', error: textOf(error) });
    }
  },
});

function changesOf({ type, version, error, deferred = false }: UpdateStatusEvent): Partial<UpdateFacts> {
  switch (type) {
    case 'checking':
      return { state: 'checking', error: null };
    case 'available':
      return { error: null };
    case 'downloaded':
      return {
        state: deferred ? 'idle' : 'ready',
        readyVersion: version ?? null,
        deferred,
        error: null,
        progress: null,
      };
    case 'none':
      return { state: 'idle', error: null, progress: null, readyVersion: null };
    case 'error':
      return { state: 'error', error: mapUpdateErrorMessage(error || UNKNOWN_UPDATE_ERROR) };
    default:
      return {};
  }
}

/** Applies the host's update events to the store. Returns the function that unsubscribes. */
function followHost(store: Store): () => void {
  const bridge = getHostBridge();
  if (!bridge) return () => {};
  // Subscribing replays earlier events. Progress comes first, so that a finished download ends as "downloaded".
  bridge.on('app-update-progress', (_event, payload) => {
    if (!isRecord(payload)) return;
    change(store, { state: 'downloading', error: null, progress: { ...NO_PROGRESS, ...payload } });
  });
  bridge.on('app-update-status', (_event, payload) => {
    if (isRecord(payload)) change(store, changesOf(payload));
  });
  bridge.on('app-update-preparing-install', () => {
    change(store, { state: 'installing', error: null });
    cleanupForUpdateInstall();
    // The host continues without the acknowledgement.
    bridge
      .invoke('app-update-preparing-install-ack')
      .catch((failure: unknown) => console.warn('[desktop-update] acknowledgement failed:', failure));
  });
  return () => {
    bridge.removeAllListeners('app-update-status');
    bridge.removeAllListeners('app-update-progress');
    bridge.removeAllListeners('app-update-preparing-install');
  };
}

/**
 * Connects the update state to the host. Renders only the dialog that asks before interrupting unfinished work.
 */
export function HostUpdates({ store }: { store: Store }) {
  const [isAsking, setAsking] = useState(false);
  useEffect(() => {
    store.setState(createActions(store, () => setAsking(true)));
    return followHost(store);
  }, [store]);
  return (
    <ConfirmDialog
      visible={isAsking}
      title="离开此页面？"
      description="正在进行的操作还没有完成，现在离开将会中断。"
      cancelText="留下"
      confirmText="离开"
      onClose={() => setAsking(false)}
      onConfirm={() => {
        setAsking(false);
        void install(store);
      }}
    />
  );
}
