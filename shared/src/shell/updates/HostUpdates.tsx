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

/** The host takes the page down for an install without asking it: what closes with a page is asked and told here. */
const mayLeave = (): boolean => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));

async function install(store: Store): Promise<void> {
  const bridge = getHostBridge();
  if (!bridge) return;
  cleanupForUpdateInstall();
  change(store, { state: 'installing', deferred: false, error: null });
  // The host may have reported the failure itself by now, and the user gone on.
  const fail = (error: string) => {
    if (store.getState().state === 'installing') change(store, { state: 'error', error });
  };
  try {
    const { ok, error } = await bridge.invoke('app-update-install');
    if (!ok) fail(mapUpdateErrorMessage(error || UNKNOWN_UPDATE_ERROR));
  } catch (failure) {
    fail(textOf(failure));
  }
}

/** What the user can do about an update. */
const deedsFor = (store: Store, ask: () => void): Partial<DesktopUpdateState> => ({
  openDownloadUrl: openInstallerDownload,

  installUpdate: async () => (mayLeave() ? install(store) : ask()),

  async dismissReady() {
    change(store, { state: 'idle', deferred: true });
    try {
      await getHostBridge()?.invoke('app-update-defer-install');
    } catch (failure) {
      console.error('[desktop-update] defer failed:', failure);
    }
  },

  dismissError: () => change(store, { state: 'idle', error: null }),

  async retryUpdate() {
    const bridge = getHostBridge();
    if (!bridge) return openInstallerDownload();
    change(store, { state: 'checking', error: null, progress: null, readyVersion: null });
    try {
      const { ok, error } = await bridge.invoke('app-update-check');
      // The host also pushes what went wrong.
      if (!ok) console.error('[desktop-update] check failed:', error);
    } catch (failure) {
      change(store, { state: 'error', error: textOf(failure) });
    }
  },
});

function changesOf({ type, version, error }: UpdateStatusEvent): Partial<UpdateFacts> {
  switch (type) {
    case 'checking':
      return { state: 'checking', error: null };
    case 'available':
      return { error: null };
    case 'downloaded':
      return { state: 'ready', readyVersion: version ?? null, deferred: false, error: null, progress: null };
    case 'none':
      return { state: 'idle', error: null, progress: null, readyVersion: null };
    case 'error':
      return { state: 'error', error: mapUpdateErrorMessage(error || UNKNOWN_UPDATE_ERROR) };
    default:
      return {};
  }
}

/** Follows what the host tells about updates until the returned function is called. */
function followHost(store: Store): () => void {
  const bridge = getHostBridge();
  if (!bridge) return () => {};
  // What came before the page listened is told now: the end of a download after its progress.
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
    // The host goes on by itself when this does not reach it.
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

/** Joins the window's update state to the host. Draws only the question whether unfinished work may be cut short. */
export function HostUpdates({ store }: { store: Store }) {
  const [isAsking, setAsking] = useState(false);
  useEffect(() => {
    store.setState(deedsFor(store, () => setAsking(true)));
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
