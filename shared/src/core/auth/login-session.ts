import type { AuthData } from '../session/auth-data';

/** The session as the service returns it. */
export interface LoginSession {
  access_token: string;
  refresh_token: string;
  user_id: string;
  /** Seconds since the epoch. */
  expires_at?: number;
  phone?: string;
}

/** The lifetime of a session without `expires_at`. */
const HOUR_MS = 3_600_000;

export const convertSessionToAuthData = (session: LoginSession | null | undefined): AuthData | null =>
  session?.user_id
    ? {
        accessToken: session.access_token,
        refreshToken: session.refresh_token,
        userId: session.user_id,
        expiresAt: new Date(session.expires_at ? session.expires_at * 1000 : Date.now() + HOUR_MS),
      }
    : null;
