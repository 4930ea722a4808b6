import { readUtc } from '@/platform/time';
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
/** Smaller timestamps are seconds, larger ones milliseconds. */
const MIN_MILLISECONDS = 1e12;

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';
const firstText = (...candidates: unknown[]): string | undefined => candidates.find(isText);

export function parseExpiresAt(value: unknown): string | undefined {
  if (typeof value === 'number' && Number.isFinite(value)) {
    return new Date(value < MIN_MILLISECONDS ? value * 1000 : value).toISOString();
  }
  if (!isText(value)) return undefined;
  const number = Number(value);
  if (Number.isFinite(number) && number > 0) return parseExpiresAt(number);
  return readUtc(value)?.toISOString();
}

export function pickSession(reply: unknown): HandoffSession | null {
  if (!isRecord(reply)) return null;
  const inner = isRecord(reply['data']) ? reply['data'] : reply;
  const profile = [inner['profile'], reply['profile']].find(isRecord) ?? {};
  const token = firstText(
    ...[inner, reply].flatMap((part) => [part['view_token'], part['token'], part['access_token']]),
  );
  const userId = firstText(...[inner, profile, reply].flatMap((part) => [part['user_id'], part['userId']]));
  const expiresAt = parseExpiresAt(
    inner['expires_at'] ?? inner['expiresAt'] ?? reply['expires_at'] ?? reply['expiresAt'],
  );
  return token && userId && expiresAt ? { token, userId, expiresAt } : null;
}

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
