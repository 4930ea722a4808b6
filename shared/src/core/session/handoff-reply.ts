import { isRecord } from '@/platform/is-record';

/** A read-only session for viewing another user's account, as parsed from the service's response. */
export interface HandoffSession {
  token: string;
  userId: string;
  /** ISO 8601 in UTC. */
  expiresAt: string;
}

export const VIEW_SESSION_READONLY = 20003;
export const READONLY_TOAST = '会话只读，无法完成该操作';

function readErrorCode(body: unknown): unknown {
  if (!isRecord(body)) return undefined;
  if ('code' in body) return body['code'];
  if ('error_code' in body) return body['error_code'];
  return isRecord(body['error']) ? body['error']['code'] : undefined;
}

/** Whether the service refused a request because the view session is read-only. */
export function isReadonlyRefusal(status: number, body: unknown, viewSessionActive: boolean): boolean {
  const code = readErrorCode(body);
  if (code === VIEW_SESSION_READONLY) return true;
  if (status !== 403 || !viewSessionActive || code === undefined || code === null || code === '')
    return false;
  return typeof code === 'number' ? code >= 20_000 && code <= 29_999 : true;
}
