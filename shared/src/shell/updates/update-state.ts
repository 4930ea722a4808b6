import { isRecord } from '@/platform/is-record';
import { createStore, type StoreApi } from 'zustand';
import { getHostBridge } from '@/platform/host-bridge';
import type { UpdateProgressEvent, UpdateStatusEvent } from '@/platform/host-contract';
import { openInstallerDownload } from './download-address';
import { formatBytes, formatSpeed } from './format-progress';
import { cleanupForUpdateInstall } from './guest-surfaces';
import { mapUpdateErrorMessage, UNKNOWN_UPDATE_ERROR } from './update-error-text';

interface Facts {
  state: 'idle' | 'checking' | 'downloading' | 'ready' | 'error' | 'installing';
  progress: UpdateProgressEvent | null;
  /** As the error toast shows it. */
  error: string | null;
  readyVersion: string | null;
  /** The user chose to install later. */
  deferred: boolean;
}

/** Where the application's own update stands, and what the user can do about it. */
export interface DesktopUpdateState extends Facts {
  shouldShowReadyDialog: boolean;
  shouldShowErrorToast: boolean;
  shouldShowInstallingToast: boolean;
  shouldShowDeferredInstallButton: boolean;
  installUpdate: () => Promise<void>;
  dismissReady: () => Promise<void>;
  retryUpdate: () => Promise<void>;
  openDownloadUrl: () => void;
  formatBytes: typeof formatBytes;
  formatSpeed: typeof formatSpeed;
}

const IDLE: Facts = { state: 'idle', progress: null, error: null, readyVersion: null, deferred: false };
const NO_PROGRESS: UpdateProgressEvent = { percent: 0, transferred: 0, total: 0, bytesPerSecond: 0 };
const nothing = async (): Promise<void> => {};

const withFlags = (facts: Facts) => ({
  ...facts,
  shouldShowReadyDialog: facts.state === 'ready',
  shouldShowErrorToast: facts.state === 'error',
  shouldShowInstallingToast: facts.state === 'installing',
  shouldShowDeferredInstallButton: facts.deferred && facts.state !== 'installing',
});

/** What is seen where nobody watches for updates. */
export const idleDesktopUpdate: DesktopUpdateState = {
  ...withFlags(IDLE),
  installUpdate: nothing,
  dismissReady: nothing,
  retryUpdate: nothing,
  openDownloadUrl: () => {},
  formatBytes,
  formatSpeed,
};

type Store = StoreApi<DesktopUpdateState>;

function change(store: Store, changes: Partial<Facts>): void {
  store.setState((current) => withFlags({ ...current, ...changes }));
}

const textOf = (failure: unknown): string =>
  (failure instanceof Error && failure.message) || UNKNOWN_UPDATE_ERROR;

export function createDesktopUpdateStore(): Store {
  const store: Store = createStore<DesktopUpdateState>(() => ({
    ...idleDesktopUpdate,
    openDownloadUrl: openInstallerDownload,

    async installUpdate() {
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
    },

    async dismissReady() {
      change(store, { state: 'idle', deferred: true });
      try {
        await getHostBridge()?.invoke('app-update-defer-install');
      } catch (failure) {
        console.error('[desktop-update] defer failed:', failure);
      }
    },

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
  }));
  return store;
}

function changesOf({ type, version, error }: UpdateStatusEvent): Partial<Facts> {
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
export function followHostUpdates(store: Store): () => void {
  const bridge = getHostBridge();
  if (!bridge) return () => {};
  bridge.on('app-update-status', (_event, payload) => {
    if (isRecord(payload)) change(store, changesOf(payload));
  });
  bridge.on('app-update-progress', (_event, payload) => {
    if (!isRecord(payload)) return;
    change(store, { state: 'downloading', error: null, progress: { ...NO_PROGRESS, ...payload } });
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
