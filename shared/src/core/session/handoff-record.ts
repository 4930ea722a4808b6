import { isRecord } from '@/platform/is-record';
import { pageStore } from '../storage/page-stores';
import type { HandoffSession } from './handoff-reply';

const RECORD_KEY = 'vostrel.view_session';

/** Returns the window's read-only view session, even if it has expired. */
export function readStoredSession(): HandoffSession | null {
  try {
    const record: unknown = JSON.parse(pageStore('sessionStorage')?.getItem(RECORD_KEY) ?? 'null');
    if (!isRecord(record)) return null;
    const { token, userId, expiresAt } = record as Partial<HandoffSession>;
    return token && userId && expiresAt ? { token, userId, expiresAt } : null;
  } catch {
    return null;
  }
}

export function writeStoredSession(session: HandoffSession): void {
  const store = pageStore('sessionStorage');
  if (!store) throw new Error('The session store is unavailable');
  store.setItem(RECORD_KEY, JSON.stringify(session));
}

export const clearHandoffSession = (): void => pageStore('sessionStorage')?.removeItem(RECORD_KEY);

export const isHandoffExpired = ({ expiresAt }: HandoffSession): boolean =>
  !(Date.now() < Date.parse(expiresAt));

export const hasHandoffSessionRecord = (): boolean => readStoredSession() !== null;

export function readHandoffSession(): HandoffSession | null {
  const session = readStoredSession();
  return session && !isHandoffExpired(session) ? session : null;
}

export const isHandoffSessionActive = (): boolean => readHandoffSession() !== null;
