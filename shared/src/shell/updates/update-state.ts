import type { UpdateProgressEvent } from '@/platform/host-contract';
import { formatBytes, formatSpeed } from './format-progress';

export interface UpdateFacts {
  state: 'idle' | 'checking' | 'downloading' | 'ready' | 'error' | 'installing';
  progress: UpdateProgressEvent | null;
  /** As the error toast shows it. */
  error: string | null;
  readyVersion: string | null;
  /** The user chose to install later. */
  deferred: boolean;
}

/** Where the application's own update stands, and what the user can do about it. */
export interface DesktopUpdateState extends UpdateFacts {
  shouldShowReadyDialog: boolean;
  shouldShowErrorToast: boolean;
  shouldShowInstallingToast: boolean;
  shouldShowDeferredInstallButton: boolean;
  installUpdate: () => Promise<void>;
  dismissReady: () => Promise<void>;
  /** Until the host reports the next failure: the notice lies over the page. */
  dismissError: () => void;
  retryUpdate: () => Promise<void>;
  openDownloadUrl: () => void;
  formatBytes: typeof formatBytes;
  formatSpeed: typeof formatSpeed;
}

const IDLE: UpdateFacts = { state: 'idle', progress: null, error: null, readyVersion: null, deferred: false };
const nothing = async (): Promise<void> => {};

export const withFlags = (facts: UpdateFacts) => ({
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
  dismissError: () => {},
  retryUpdate: nothing,
  openDownloadUrl: () => {},
  formatBytes,
  formatSpeed,
};
