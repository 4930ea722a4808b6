import type { AuthData } from '@/core/auth';
import { sendChange, STORAGE_BASE_URL } from '@/core/http';
import { READ_TIMEOUT_MS } from '@/core/timeouts';
import { getEnvVar } from '@/core/settings';

const HOUR = 3_600_000;

interface ProviderUser {
  id?: string;
  email?: string;
  user_metadata?: Partial<Record<'name' | 'full_name' | 'preferred_username' | 'email', string>>;
}

/** Asks the service to whom a token belongs. */
export async function userOfToken(token: string): Promise<ProviderUser & { id: string }> {
  const apikey = getEnvVar('SUPABASE_ANON_KEY');
  if (!apikey || !getEnvVar('SUPABASE_URL')) throw new Error('Supabase URL and ANON_KEY must be configured');
  const response = await fetch(`${STORAGE_BASE_URL}/auth/v1/user`, {
    headers: { apikey, Authorization: `Bearer ${token}` },
    signal: AbortSignal.timeout(READ_TIMEOUT_MS),
  });
  const user = response.ok ? ((await response.json()) as ProviderUser) : {};
  if (!user.id) throw new Error('Failed to get user info from token');
  return { ...user, id: user.id };
}

/** The expiry of a token: from the address, else from the token itself, else in an hour. */
function expiryOf(token: string, seconds?: string | null): Date {
  if (Number(seconds) > 0) return new Date(Number(seconds) * 1000);
  try {
    const body = token.split('.')[1]?.replaceAll('-', '+').replaceAll('_', '/') ?? '';
    const { exp } = JSON.parse(atob(body)) as { exp?: number };
    if (exp) return new Date(exp * 1000);
  } catch {
    // Not every token is readable.
  }
  return new Date(Date.now() + HOUR);
}

/** Signs in a user of another identity provider. Returns the session, or null if the service rejects the user. */
export async function signInWithProviderTokens(
  accessToken: string,
  refreshToken: string,
  expiresAt?: string | null,
): Promise<AuthData | null> {
  const { id, email, user_metadata: more = {} } = await userOfToken(accessToken);
  const nickname = more.name || more.full_name || more.preferred_username || id;
  const address = email || more.email;
  const body = { user_id: id, nickname, ...(address ? { email: address } : {}) };
  const { data, error } = await sendChange('POST', '/auth/login-oauth', body, 'bestEffort', {
    token: accessToken,
  });
  if ((data as { success?: unknown } | null | undefined)?.success === false) return null;
  if (error !== undefined) throw new Error(error);
  return { accessToken, refreshToken, userId: id, expiresAt: expiryOf(accessToken, expiresAt) };
}
