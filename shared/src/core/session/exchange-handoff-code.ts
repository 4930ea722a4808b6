import { isRecord } from '@/platform/is-record';
import { readUtc } from '@/platform/time';
import { getEnvVar } from '../settings';
import { READ_TIMEOUT_MS } from '../timeouts';
import { notifyViewSessionExpired } from './handoff-notices';
import { clearHandoffSession, isHandoffExpired, writeStoredSession } from './handoff-record';
import type { HandoffSession } from './handoff-reply';

const DEVELOPMENT_ADDRESS = 'http://127.0.0.1:8089/web';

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

/** Reads the session from the service's response, whose fields vary in name and place. */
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

/** Stores the view session that belongs to a one-time code. */
export async function exchangeHandoffCode(code: string): Promise<void> {
  const address = `${getEnvVar('SSE_BASE_URL', DEVELOPMENT_ADDRESS)}/session/handoff/exchange`;
  const response = await fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ code }),
    signal: AbortSignal.timeout(READ_TIMEOUT_MS),
  });
  const reply: unknown = await response.json().catch(() => null);
  const session = response.ok ? pickSession(reply) : null;
  if (session) writeStoredSession(session);
  else clearHandoffSession();
  if (!session || isHandoffExpired(session)) notifyViewSessionExpired();
}
