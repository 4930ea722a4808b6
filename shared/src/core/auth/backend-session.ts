import { STORAGE_BASE_URL } from '../http/base-addresses';
import type { AuthData } from '../session/auth-data';
import { getEnvVar } from '../settings';
import { READ_TIMEOUT_MS } from '../timeouts';

const HOUR = 3_600_000;
const MINUTE = 60_000;

interface TokenResponse {
  access_token?: string;
  refresh_token?: string;
  expires_at?: number;
  user?: { id?: string };
}

/** Exchanges the refresh token for a new session, without storing it. Never throws. */
async function refreshSupabaseSession(data: AuthData): Promise<AuthData | null> {
  const apikey = getEnvVar('SUPABASE_ANON_KEY');
  if (!data.refreshToken || !apikey || !getEnvVar('SUPABASE_URL')) return null;
  try {
    // The authentication service has the same host as the object storage.
    const response = await fetch(`${STORAGE_BASE_URL}/auth/v1/token?grant_type=refresh_token`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', apikey },
      body: JSON.stringify({ refresh_token: data.refreshToken }),
      signal: AbortSignal.timeout(READ_TIMEOUT_MS),
    });
    if (!response.ok) return null;
    const body = (await response.json()) as TokenResponse;
    const { access_token: accessToken, refresh_token: refreshToken, expires_at: seconds, user } = body;
    if (!accessToken || !refreshToken || !user?.id) return null;
    const expiresAt = new Date(typeof seconds === 'number' ? seconds * 1000 : Date.now() + HOUR);
    return { accessToken, refreshToken, userId: user.id, expiresAt };
  } catch {
    return null;
  }
}

/**
 * Renews a session that expires within `marginMs`. If that fails, returns the old one: only the service knows
 * whether it is still valid.
 */
export async function refreshAuthDataIfExpiring(
  data: AuthData | null | undefined,
  marginMs = MINUTE,
): Promise<AuthData | null> {
  if (!data) return null;
  if (new Date(data.expiresAt).getTime() > Date.now() + marginMs) return data;
  return (await refreshSupabaseSession(data)) ?? data;
}
