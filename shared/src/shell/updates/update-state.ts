import type { UpdateProgressEvent } from '@/platform/host-contract';
import { formatBytes, formatSpeed } from './format-progress';

export interface UpdateFacts {
  state: 'idle' | 'checking' | 'downloading' | 'ready' | 'error' | 'installing';
  progress: UpdateProgressEvent | null;
  /** The text in the error toast. */
  error: string | null;
  readyVersion: string | null;
  /** The user chose to install later. */
  deferred: boolean;
}

/** The state of the application's update, and the user's actions for it. */
export interface DesktopUpdateState extends UpdateFacts {
  shouldShowReadyDialog: boolean;
  shouldShowErrorToast: boolean;
  shouldShowInstallingToast: boolean;
  shouldShowDeferredInstallButton: boolean;
  installUpdate: () => Promise<void>;
  dismissReady: () => Promise<void>;
  /** Hides the error until the host reports the next one, as it covers the page. */
  dismissError: () => void;
  retryUpdate: () => Promise<void>;
  openDownloadUrl: () => void;
  /** For `progress`, which no notice shows. */
  formatBytes: typeof formatBytes;
  formatSpeed: typeof formatSpeed;
}

const IDLE: UpdateFacts = { state: 'idle', progress: null, error: null, readyVersion: null, deferred: false };
const doNothing = async (): Promise<void> => {};

export const withFlags = (facts: UpdateFacts) => ({
  ...facts,
  shouldShowReadyDialog: facts.state === 'ready',
  shouldShowErrorToast: facts.state === 'error',
  shouldShowInstallingToast: facts.state === 'installing',
  shouldShowDeferredInstallButton: facts.deferred && facts.state !== 'installing',
});

/** The state until the host is connected, and outside a provider. */
export const idleDesktopUpdate: DesktopUpdateState = {
  ...withFlags(IDLE),
  installUpdate: doNothing,
  dismissReady: doNothing,
  dismissError: () => {},
  retryUpdate: doNothing,
  openDownloadUrl: () => {},
  formatBytes,
  formatSpeed,
};
