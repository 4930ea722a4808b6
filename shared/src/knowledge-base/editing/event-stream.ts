import { checkAndHandleToken, getCachedDeviceInfoHeaders, WEB_API_BASE_URL } from '@/core/http';
import { StreamReader } from '@/core/http/stream-reader';
import { getGlobalAuthTokenStorage } from '@/core/session/global-token-store';
import { latestRun } from '@/platform/latest-run';
import { getKnowledgeBaseOwnerUserId } from '../api/owner-scope';
import { recordOrUndefined } from '../api/result';
import type { EditFrame } from './journal/frames';
import type { EditRole } from './roles';

interface StreamHandlers {
  /** Called before connecting again, with the number of failures since the last message. False: try later. */
  beforeReconnect(failures: number): Promise<boolean>;
  open(): void;
  frame(frame: EditFrame): void;
  /** Called for every message and heartbeat. */
  alive(): void;
  /** Called when connecting fails or the stream ends. */
  failed(): void;
}
export interface EditStream {
  /** Connects again, which brings a new snapshot. */
  reconnect(): void;
  close(): void;
}

/** Delays before the first attempts to reconnect. */
const RETRY_DELAYS_MS = [1000, 2000, 5000, 10_000];
const MAX_RETRY_DELAY_MS = 30_000;
/** The service sends a heartbeat every ten seconds; after this silence the connection counts as lost. */
const MAX_SILENCE_MS = 45_000;

async function streamHeaders(): Promise<Record<string, string>> {
  const token = await getGlobalAuthTokenStorage().getAccessToken();
  return { ...(token ? { Authorization: `Bearer ${token}` } : {}), ...(await getCachedDeviceInfoHeaders()) };
}

async function requestOf(role: EditRole) {
  // The stream may have ended because the access token has expired.
  await checkAndHandleToken();
  // This client has no tenant; the service expects the text "null" then.
  const query = new URLSearchParams({ tenant: 'null', role });
  const owner = getKnowledgeBaseOwnerUserId();
  if (owner) query.set('ownerUserId', owner);
  return {
    url: `${WEB_API_BASE_URL.replace(/\/$/, '')}/kb/edit/events?${query}`,
    headers: await streamHeaders(),
  };
}

function parse(data: string): EditFrame | undefined {
  try {
    return recordOrUndefined(JSON.parse(data));
  } catch {
    return undefined;
  }
}

/** Opens the event stream of a role's conversation and reconnects until it is closed. */
export function openEventStream(role: EditRole, handlers: StreamHandlers): EditStream {
  let reader: StreamReader | null = null;
  /** Failures since the last message. */
  let failures = 0;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;
  /** The running attempt to connect. */
  const attempt = latestRun();

  async function connect(isLatest: () => boolean): Promise<void> {
    const fail = (reason?: unknown) => {
      if (!isLatest()) return;
      if (reason !== undefined) console.warn('[kb-edit] 事件流连接失败', reason);
      handlers.failed();
      retryLater();
    };
    let request;
    try {
      request = await requestOf(role);
    } catch (error) {
      fail(error);
      return;
    }
    if (!isLatest()) return;
    reader = new StreamReader(request, {
      open: handlers.open,
      message(data) {
        failures = 0;
        handlers.alive();
        const frame = parse(data);
        if (frame) handlers.frame(frame);
      },
      // Heartbeats are sent as comments.
      comment: handlers.alive,
      error: (status) => fail(status),
      exception: fail,
      end: () => fail(),
    });
  }
  function retryLater(): void {
    reader = null;
    failures += 1;
    const delay = RETRY_DELAYS_MS[failures - 1] ?? MAX_RETRY_DELAY_MS;
    retryTimer = setTimeout(() => void reconnect(), delay);
  }
  async function reconnect(): Promise<void> {
    disconnect();
    const isLatest = attempt.start();
    const isReady = await handlers.beforeReconnect(failures);
    if (!isLatest()) return;
    if (isReady) await connect(isLatest);
    else retryLater();
  }
  function disconnect(): void {
    // A pending attempt would connect again.
    attempt.cancel();
    clearTimeout(retryTimer);
    reader?.close();
    reader = null;
  }

  /**
   * Reconnects after a long silence, for example after the computer has slept, when no error is reported. A retry that is
   * still waiting is made at once.
   */
  function checkConnection(): void {
    if (document.visibilityState === 'hidden') return;
    const isRetryPending = failures > 0 && !reader;
    if (isRetryPending || (reader && reader.silence > MAX_SILENCE_MS)) void reconnect();
  }
  window.addEventListener('online', checkConnection);
  document.addEventListener('visibilitychange', checkConnection);
  const checkTimer = setInterval(checkConnection, MAX_SILENCE_MS);
  void connect(attempt.start());
  return {
    reconnect: () => void reconnect(),
    close() {
      disconnect();
      clearInterval(checkTimer);
      window.removeEventListener('online', checkConnection);
      document.removeEventListener('visibilitychange', checkConnection);
    },
  };
}
