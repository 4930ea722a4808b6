/** Types of all channels between the host process and the page, shared by both. */

export interface HostReply {
  ok: boolean;
  error?: string;
}

/** The reply about a partition: a separate storage of cookies and data for embedded pages. */
export interface PartitionReply {
  success: boolean;
  error?: string;
  /** The number of session cookies that now survive a restart. */
  convertedCount?: number;
}

export interface AppNotificationRequest {
  id: string;
  title?: string;
  body?: string;
  silent?: boolean;
}

export type OAuthWindowData =
  | { code: string | null; state: string | null; error: string | null; errorDescription: string | null }
  | { accessToken: string; refreshToken: string | null; expiresAt: string | null };

export interface OAuthWindowResult {
  success: boolean;
  data?: OAuthWindowData;
  error?: string;
}

export interface UpdateStatusEvent {
  type: 'checking' | 'available' | 'none' | 'error' | 'downloaded';
  version?: string;
  error?: string;
  /** The user has already chosen to install the downloaded version later. */
  deferred?: boolean;
}

export interface UpdateProgressEvent {
  percent: number;
  transferred: number;
  total: number;
  bytesPerSecond: number;
}

/** Request channels: the page calls them with arguments and gets one response. */
export interface HostRequests {
  'app-show-notification': (request: AppNotificationRequest) => HostReply;
  'app-update-check': () => HostReply;
  'app-update-install': () => HostReply;
  'app-update-defer-install': () => HostReply;
  'app-update-preparing-install-ack': () => HostReply;
  'window-minimize': () => HostReply;
  'window-maximize': () => HostReply;
  'window-close': () => HostReply;
  'create-oauth-window': (address: string, callbackUrl: string) => OAuthWindowResult;
  'clear-webview-storage': (partition?: string) => PartitionReply;
  'restore-session-cookies': (partition?: string) => PartitionReply;
  'setup-cookie-persistence': (partition?: string) => PartitionReply;
}

/** Push channels: the host sends a payload to its pages. */
export interface HostPushes {
  'app-update-status': UpdateStatusEvent;
  'app-update-progress': UpdateProgressEvent;
  'app-update-preparing-install': Record<string, never>;
  'app-notification-clicked': { id: string };
  /** The result of a download started by the page; `isSaved` is false after a failure and null if the user cancelled it. */
  'app-download-ended': { address: string; isSaved: boolean | null };
}

export const REQUEST_CHANNELS = [
  'app-show-notification',
  'app-update-check',
  'app-update-install',
  'app-update-defer-install',
  'app-update-preparing-install-ack',
  'window-minimize',
  'window-maximize',
  'window-close',
  'create-oauth-window',
  'clear-webview-storage',
  'restore-session-cookies',
  'setup-cookie-persistence',
] as const satisfies readonly (keyof HostRequests)[];

export const PUSH_CHANNELS = [
  'app-update-status',
  'app-update-progress',
  'app-update-preparing-install',
  'app-notification-clicked',
  'app-download-ended',
] as const satisfies readonly (keyof HostPushes)[];

/** The bridge that the host provides to the page as `window.hostBridge`. */
export interface HostBridge {
  invoke<C extends keyof HostRequests>(
    channel: C,
    ...args: Parameters<HostRequests[C]>
  ): Promise<ReturnType<HostRequests[C]>>;
  send(channel: keyof HostRequests, ...args: unknown[]): void;
  on<C extends keyof HostPushes>(
    channel: C,
    callback: (event: unknown, payload: HostPushes[C]) => void,
  ): void;
  removeAllListeners(channel: keyof HostPushes): void;
  readonly isDevelopment: boolean;
}

declare global {
  interface Window {
    hostBridge?: HostBridge;
  }
}
