import { checkAndHandleToken, getCachedDeviceInfoHeaders, WEB_API_BASE_URL } from '@/core/http';
import { StreamReader } from '@/core/http/stream-reader';
import { getGlobalAuthTokenStorage } from '@/core/session/global-token-store';
import { getKnowledgeBaseOwnerUserId } from '../api/owner-scope';
import { recordOf } from '../api/result';
import type { EditFrame } from './journal/frames';
import type { EditRole } from './roles';

export interface StreamReports {
  open(): void;
  frame(frame: EditFrame): void;
  /** The service is still there. */
  alive(): void;
  /** It could not connect, or the stream has ended: so often since something last arrived. */
  failed(failures: number): void;
}
export interface EditStream {
  /** Connects anew: only a new snapshot tells what was missed. */
  reopen(): void;
  close(): void;
}

/** Before the next attempt, in milliseconds. */
const PAUSES = [1000, 2000, 5000, 10_000, 30_000];
/** The service gives a sign of life every ten seconds. */
const SILENCE = 45_000;

async function streamHeaders(): Promise<Record<string, string>> {
  const token = await getGlobalAuthTokenStorage().getAccessToken();
  return { ...(token ? { Authorization: `Bearer ${token}` } : {}), ...(await getCachedDeviceInfoHeaders()) };
}

async function requestOf(role: EditRole) {
  // The stream may have been lost because the session's token has run out.
  await checkAndHandleToken();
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
    return recordOf(JSON.parse(data));
  } catch {
    return undefined;
  }
}

/** Everything that happens in a role's conversation, until it is closed. A lost connection is made again. */
export function openEventStream(role: EditRole, reports: StreamReports): EditStream {
  let reader: StreamReader | null = null;
  let attempt = 0;
  let failures = 0;
  let isClosed = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function connect(): Promise<void> {
    clearTimeout(timer);
    reader?.close();
    reader = null;
    const mine = (attempt += 1);
    const fail = (why?: unknown) => {
      if (isClosed || mine !== attempt) return;
      if (why !== undefined) console.warn('[kb-edit] 事件流连接失败', why);
      reader = null;
      failures += 1;
      timer = setTimeout(() => void connect(), PAUSES[Math.min(failures, PAUSES.length) - 1]);
      reports.failed(failures);
    };
    let request;
    try {
      request = await requestOf(role);
    } catch (error) {
      fail(error);
      return;
    }
    if (isClosed || mine !== attempt) return;
    reader = new StreamReader(request, {
      open: reports.open,
      message(data) {
        failures = 0;
        reports.alive();
        const frame = parse(data);
        if (frame) reports.frame(frame);
      },
      comment: reports.alive,
      error: (status) => fail(status),
      exception: fail,
      end: () => fail(),
    });
  }

  /** A machine that has slept has not noticed what it lost. */
  function look(): void {
    if (document.visibilityState === 'hidden') return;
    const isWaiting = failures > 0 && !reader;
    if (isWaiting || (reader && reader.silence > SILENCE)) void connect();
  }
  window.addEventListener('online', look);
  document.addEventListener('visibilitychange', look);
  const watch = setInterval(look, SILENCE);
  void connect();
  return {
    reopen: () => void connect(),
    close() {
      isClosed = true;
      clearTimeout(timer);
      clearInterval(watch);
      window.removeEventListener('online', look);
      document.removeEventListener('visibilitychange', look);
      reader?.close();
    },
  };
}
