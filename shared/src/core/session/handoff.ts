import { notifyViewSessionExpired } from './handoff-notices';
import {
  clearHandoffSession,
  isHandoffExpired,
  isHandoffSessionActive,
  readStoredSession,
} from './handoff-record';
import { isReadonlyRefusal } from './handoff-reply';

const HANDOFF_QUERY = 'handoff';

export const isViewSessionReadonlyResponse = (status: number, body: unknown): boolean =>
  isReadonlyRefusal(status, body, isHandoffSessionActive());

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
    await (await import('./exchange-handoff-code')).exchangeHandoffCode(code);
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
