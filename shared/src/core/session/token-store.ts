import type { StorageManagerImpl } from '../storage/manager';
import { createStorageError, logStorageError, type StorageErrorImpl } from '../storage/storage-error';
import type { AuthData } from './auth-data';
import { ensureSessionHandoffReady } from './handoff';
import { notifyViewSessionExpired } from './handoff-notices';
import { clearHandoffSession, hasHandoffSessionRecord, readHandoffSession } from './handoff-record';
import type { HandoffSession } from './handoff-reply';
import { ENTRY, isPast, StoredSession, wholeSession } from './stored-session';
import { AUTH_WRITE_WAIT_MS, WriteQueue } from './write-queue';

export type TokenRefreshCallback = (refreshToken: string) => Promise<AuthData>;

const fromView = ({ token, userId, expiresAt }: HandoffSession): AuthData => ({
  accessToken: token,
  refreshToken: '',
  userId,
  expiresAt: new Date(expiresAt),
});

const MINUTE = 60_000;
const SOON_MINUTES = 30;

/**
 * The signed-in user's session. While the window holds a read-only view session this answers with that one, and
 * the user's own stays as it is. Whatever changes the stored session as a whole goes through one queue.
 */
export class AuthTokenStorageImpl {
  readonly #stored: StoredSession;
  readonly #queue = new WriteQueue();
  readonly #lossListeners = new Set<() => void>();
  #refresh: TokenRefreshCallback | undefined;
  /** Rises with every write, so that a late clean-up can tell that the session is a newer one. */
  #writes = 0;

  constructor(storage: StorageManagerImpl) {
    this.#stored = new StoredSession(storage);
  }

  hasTokenRefreshCallback(): boolean {
    return this.#refresh !== undefined;
  }

  setTokenRefreshCallback(callback: TokenRefreshCallback): void {
    this.#refresh = callback;
  }

  runExclusiveAuthWrite<Result>(job: () => Promise<Result>): Promise<Result> {
    return this.#queue.run(job);
  }

  waitForAuthWriteComplete(timeout: number = AUTH_WRITE_WAIT_MS): Promise<void> {
    return this.#queue.settled(timeout);
  }

  setAccessToken(token: string, expires?: Date): Promise<void> {
    return this.#write('setAccessToken', 'access token', ENTRY.ACCESS_TOKEN, () =>
      this.#stored.write(ENTRY.ACCESS_TOKEN, token, expires),
    );
  }

  setRefreshToken(token: string, expires?: Date): Promise<void> {
    return this.#write('setRefreshToken', 'refresh token', ENTRY.REFRESH_TOKEN, () =>
      this.#stored.write(ENTRY.REFRESH_TOKEN, token, expires),
    );
  }

  setUserId(userId: string): Promise<void> {
    return this.#write('setUserId', 'user ID', ENTRY.USER_ID, () =>
      this.#stored.write(ENTRY.USER_ID, userId),
    );
  }

  setExpiresAt(time: Date): Promise<void> {
    return this.#write('setExpiresAt', 'expires at', ENTRY.EXPIRES_AT, () => this.#stored.writeExpiry(time));
  }

  async getAccessToken(): Promise<string | undefined> {
    const own = () =>
      this.#read('getAccessToken', 'get access token', undefined, ENTRY.ACCESS_TOKEN, () =>
        this.#stored.read(ENTRY.ACCESS_TOKEN),
      );
    return this.#viewed((view) => view.token, own);
  }

  getRefreshToken(): Promise<string | undefined> {
    return this.#read('getRefreshToken', 'get refresh token', undefined, ENTRY.REFRESH_TOKEN, () =>
      this.#stored.read(ENTRY.REFRESH_TOKEN),
    );
  }

  async getUserId(): Promise<string | undefined> {
    const own = () =>
      this.#read('getUserId', 'get user ID', undefined, ENTRY.USER_ID, () =>
        this.#stored.read(ENTRY.USER_ID),
      );
    return this.#viewed((view) => view.userId, own);
  }

  getExpiresAt(): Promise<Date | undefined> {
    return this.#read('getExpiresAt', 'get expires at', undefined, ENTRY.EXPIRES_AT, () =>
      this.#stored.readExpiry(),
    );
  }

  async isTokenExpired(): Promise<boolean> {
    await this.#settled();
    if (hasHandoffSessionRecord()) return readHandoffSession() === null;
    return this.#read('isTokenExpired', 'check token expiration', true, undefined, async () =>
      isPast(await this.#stored.readExpiry()),
    );
  }

  async isTokenExpiringSoon(minutes: number = SOON_MINUTES): Promise<boolean> {
    await this.#settled();
    if (hasHandoffSessionRecord()) return false;
    return this.#read('isTokenExpiringSoon', 'check token expiring soon', true, undefined, async () =>
      isPast(await this.#stored.readExpiry(), minutes * MINUTE),
    );
  }

  /** Whether there is a session that the service can be asked with. */
  async checkAuthStatus(): Promise<boolean> {
    await this.#settled();
    return this.#viewed(
      () => true,
      () => this.#read('checkAuthStatus', 'check auth status', false, undefined, () => this.#isUsable()),
    ).then(Boolean);
  }

  async getAllAuthData(): Promise<AuthData | undefined> {
    await this.#settled();
    return this.#viewed(fromView, () => this.#readAll());
  }

  async setAllAuthData(data: AuthData): Promise<void> {
    if (hasHandoffSessionRecord()) return;
    await this.#change('setAllAuthData', 'Failed to set all auth data', 'auth', () =>
      this.#queue.run(async () => {
        const putBack = await this.#stored.remember();
        try {
          await this.setAccessToken(data.accessToken, data.expiresAt);
          await this.setRefreshToken(data.refreshToken, data.expiresAt);
          await this.setUserId(data.userId);
          await this.setExpiresAt(data.expiresAt);
        } catch (failure) {
          await putBack();
          throw failure;
        }
      }),
    );
  }

  /** Signs out. In the queue, because a save that is still running would otherwise sign the user in again. */
  async clearAuthData(): Promise<void> {
    if (hasHandoffSessionRecord()) clearHandoffSession();
    else await this.#clearStored(() => true);
  }

  /**
   * Ends the session that the service refused, or without a token one that can no longer be used. A session
   * stored meanwhile stays. Tells whether something ended.
   */
  async endLostSession(refusedToken?: string): Promise<boolean> {
    return this.#queue.run(async () => {
      const view = readHandoffSession();
      const current = view?.token ?? (await this.#stored.read(ENTRY.ACCESS_TOKEN));
      const stays = refusedToken === undefined ? view || (await this.#isUsable()) : current !== refusedToken;
      if (stays) return false;
      if (hasHandoffSessionRecord()) clearHandoffSession();
      else await this.#stored.remove();
      for (const listener of this.#lossListeners) listener();
      return true;
    });
  }

  /** Told in the same step in which a session is lost, before another can be stored. */
  onSessionLost(listener: () => void): () => void {
    this.#lossListeners.add(listener);
    return () => void this.#lossListeners.delete(listener);
  }

  async refreshTokenIfNeeded(): Promise<boolean> {
    await ensureSessionHandoffReady();
    if (hasHandoffSessionRecord()) {
      if (!readHandoffSession()) notifyViewSessionExpired();
      return false;
    }
    return this.#read('refreshTokenIfNeeded', 'refresh token', false, undefined, async () => {
      if (!this.#refresh || !(await this.isTokenExpiringSoon())) return false;
      const refreshToken = await this.getRefreshToken();
      if (!refreshToken) return false;
      await this.setAllAuthData(await this.#refresh(refreshToken));
      return true;
    });
  }

  async #isUsable(): Promise<boolean> {
    const token = await this.#stored.read(ENTRY.ACCESS_TOKEN);
    return token !== undefined && !isPast(await this.#stored.readExpiry());
  }

  async #settled(): Promise<void> {
    await ensureSessionHandoffReady();
    await this.#queue.settled().catch(() => undefined);
  }

  /** The view session's answer while there is one; an expired one says so and answers nothing. */
  async #viewed<Value>(
    ofView: (view: HandoffSession) => Value,
    own: () => Promise<Value | undefined>,
  ): Promise<Value | undefined> {
    await ensureSessionHandoffReady();
    if (!hasHandoffSessionRecord()) return own();
    const view = readHandoffSession();
    if (view) return ofView(view);
    notifyViewSessionExpired();
    return undefined;
  }

  async #readAll(): Promise<AuthData | undefined> {
    const writes = this.#writes;
    try {
      const accessToken = await this.getAccessToken();
      const refreshToken = accessToken && (await this.getRefreshToken());
      const userId = refreshToken && (await this.getUserId());
      const expiresAt = userId ? await this.#stored.readExpiry() : undefined;
      return wholeSession({ accessToken, refreshToken, userId, expiresAt });
    } catch (failure) {
      console.error('AuthTokenStorage: Failed to get all auth data:', failure);
      setTimeout(() => void this.#cleanUpAfterFailedRead(writes), 0);
      report('getAllAuthData', 'Failed to get all auth data', undefined, failure);
      return undefined;
    }
  }

  async #cleanUpAfterFailedRead(writes: number): Promise<void> {
    try {
      await this.#clearStored(() => writes === this.#writes);
    } catch (failure) {
      console.error('AuthTokenStorage: Failed to cleanup corrupted auth data:', failure);
      const message = 'Failed to clear auth data after getAllAuthData error';
      report('getAllAuthData.clearAuthData', message, undefined, failure);
    }
  }

  #clearStored(stillWanted: () => boolean): Promise<void> {
    return this.#change('clearAuthData', 'Failed to clear auth data', undefined, () =>
      this.#queue.run(async () => {
        if (stillWanted()) await this.#stored.remove();
      }),
    );
  }

  #write(operation: string, what: string, key: string, work: () => Promise<void>): Promise<void> {
    this.#writes++;
    return this.#change(operation, `Failed to set ${what}`, key, work);
  }

  async #change(operation: string, message: string, key: string | undefined, work: () => Promise<void>) {
    try {
      await work();
    } catch (failure) {
      throw report(operation, message, key, failure);
    }
  }

  async #read<Value>(
    operation: string,
    what: string,
    otherwise: Value,
    key: string | undefined,
    work: () => Promise<Value>,
  ): Promise<Value> {
    try {
      return await work();
    } catch (failure) {
      report(operation, `Failed to ${what}`, key, failure);
      return otherwise;
    }
  }
}

function report(
  operation: string,
  message: string,
  key: string | undefined,
  failure: unknown,
): StorageErrorImpl {
  const error = createStorageError(message, 'STORAGE_CORRUPTED', key, failure);
  logStorageError(error, `AuthTokenStorage.${operation}`);
  return error;
}
