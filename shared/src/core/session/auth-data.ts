/** A signed-in user's session. */
export interface AuthData {
  accessToken: string;
  refreshToken: string;
  userId: string;
  expiresAt: Date;
}
