import { getEnvVar } from '../settings';
import { READ_TIMEOUT_MS } from '../timeouts';
import { notifyViewSessionExpired } from './handoff-notices';
import {
  clearHandoffSession,
  isHandoffExpired,
  isHandoffSessionActive,
  readStoredSession,
  writeStoredSession,
} from './handoff-record';
import { isReadonlyRefusal, pickSession } from './handoff-reply';

const HANDOFF_QUERY = 'handoff';
const DEVELOPMENT_ADDRESS = 'http://127.0.0.1:8089/web';

export const isViewSessionReadonlyResponse = (status: number, body: unknown): boolean =>
  isReadonlyRefusal(status, body, isHandoffSessionActive());

async function exchangeHandoffCode(code: string): Promise<void> {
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

/** Removes the one-time code from the address, without a new history entry. */
function stripHandoffQuery(): void {
  const address = new URL(window.location.href);
  address.searchParams.delete(HANDOFF_QUERY);
  window.history.replaceState(window.history.state, '', address);
}

async function runHandoff(): Promise<void> {
  if (typeof window === 'undefined') return;
  const code = new URLSearchParams(window.location.search).get(HANDOFF_QUERY);
  if (!code) {
    const stored = readStoredSession();
    if (stored && isHandoffExpired(stored)) notifyViewSessionExpired();
    return;
  }
  try {
    await exchangeHandoffCode(code);
  } catch {
    clearHandoffSession();
    notifyViewSessionExpired();
  }
  stripHandoffQuery();
}

let handoff: Promise<void> | undefined;

/**
 * Exchanges the address's handoff code, once. All reads of the session wait for it, so no request is sent
 * with the wrong session.
 */
export function ensureSessionHandoffReady(): Promise<void> {
  handoff ??= runHandoff().catch((error: unknown) => {
    console.error('[session] The handoff failed:', error);
  });
  return handoff;
}
