import type { StorageManagerImpl } from '../storage/manager';
import { createStorageError, logStorageError, type StorageErrorImpl } from '../storage/storage-error';
import type { AuthData } from './auth-data';
import { betweenSessions, currentSession, endSession } from './current-session';
import { ensureSessionHandoffReady } from './handoff';
import { notifyViewSessionExpired } from './handoff-notices';
import {
  clearHandoffSession,
  hasHandoffSessionRecord,
  readHandoffSession,
  writeStoredSession,
} from './handoff-record';
import type { HandoffSession } from './handoff-reply';
import { ENTRY, isExpired, StoredSession, completeSession, type Entry } from './stored-session';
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
 * The signed-in user's session. While the window has a read-only view session, its token and user id are
 * returned, and the user's own session is not changed. All changes of the whole session go through one queue.
 */
export class AuthTokenStorageImpl {
  readonly #stored: StoredSession;
  readonly #queue = new WriteQueue();
  readonly #lossListeners = new Set<() => void>();
  #tokenRefreshCallback: TokenRefreshCallback | undefined;
  /** Increases with every write, so that a delayed clean-up can detect a newer session. */
  #writes = 0;
  /**
   * The user that this window is bound to, if any. On the web, another window can store another user's
   * session at any time.
   */
  #owner: string | undefined;
  #hasOwner = false;

  constructor(storage: StorageManagerImpl) {
    this.#stored = new StoredSession(storage);
  }

  hasTokenRefreshCallback(): boolean {
    return this.#tokenRefreshCallback !== undefined;
  }

  setTokenRefreshCallback(callback: TokenRefreshCallback): void {
    this.#tokenRefreshCallback = callback;
  }

  runExclusiveAuthWrite<Result>(job: () => Promise<Result>): Promise<Result> {
    return this.#queue.run(job);
  }

  waitForAuthWriteComplete(timeout: number = AUTH_WRITE_WAIT_MS): Promise<void> {
    return this.#queue.settled(timeout);
  }

  setAccessToken(token: string): Promise<void> {
    return this.#write('setAccessToken', 'access token', ENTRY.ACCESS_TOKEN, token);
  }

  setRefreshToken(token: string): Promise<void> {
    return this.#write('setRefreshToken', 'refresh token', ENTRY.REFRESH_TOKEN, token);
  }

  setUserId(userId: string): Promise<void> {
    return this.#write('setUserId', 'user ID', ENTRY.USER_ID, userId);
  }

  setExpiresAt(time: Date): Promise<void> {
    return this.#write('setExpiresAt', 'expires at', ENTRY.EXPIRES_AT, time.toISOString());
  }

  async getAccessToken(): Promise<string | undefined> {
    const own = () =>
      this.#read('getAccessToken', 'get access token', undefined, ENTRY.ACCESS_TOKEN, () =>
        this.#readOwn(ENTRY.ACCESS_TOKEN),
      );
    return this.#fromViewOr((view) => view.token, own);
  }

  getRefreshToken(): Promise<string | undefined> {
    return this.#read('getRefreshToken', 'get refresh token', undefined, ENTRY.REFRESH_TOKEN, () =>
      this.#stored.read(ENTRY.REFRESH_TOKEN),
    );
  }

  async getUserId(): Promise<string | undefined> {
    const own = () =>
      this.#read('getUserId', 'get user ID', undefined, ENTRY.USER_ID, () => this.#readOwn(ENTRY.USER_ID));
    return this.#fromViewOr((view) => view.userId, own);
  }

  getExpiresAt(): Promise<Date | undefined> {
    return this.#read('getExpiresAt', 'get expires at', undefined, ENTRY.EXPIRES_AT, () =>
      this.#stored.readExpiry(),
    );
  }

  async isTokenExpired(): Promise<boolean> {
    await this.#waitForWrites();
    if (hasHandoffSessionRecord()) return readHandoffSession() === null;
    return this.#read('isTokenExpired', 'check token expiration', true, undefined, async () =>
      isExpired(await this.#stored.readExpiry()),
    );
  }

  async isTokenExpiringSoon(minutes: number = SOON_MINUTES): Promise<boolean> {
    await this.#waitForWrites();
    if (hasHandoffSessionRecord()) return false;
    return this.#read('isTokenExpiringSoon', 'check token expiring soon', true, undefined, async () =>
      isExpired(await this.#stored.readExpiry(), minutes * MINUTE),
    );
  }

  /** Whether there is a session to make requests with. */
  async checkAuthStatus(): Promise<boolean> {
    await this.#waitForWrites();
    return this.#fromViewOr(
      () => true,
      () =>
        this.#read('checkAuthStatus', 'check auth status', false, undefined, async () =>
          Boolean(await this.#readOwn(ENTRY.ACCESS_TOKEN)),
        ),
    ).then(Boolean);
  }

  async getAllAuthData(): Promise<AuthData | undefined> {
    await this.#waitForWrites();
    return this.#fromViewOr(fromView, () => this.#readAll());
  }

  /** Does nothing while there is a view session. */
  async setAllAuthData(data: AuthData): Promise<void> {
    if (hasHandoffSessionRecord()) return;
    await this.#change('setAllAuthData', 'Failed to set all auth data', 'auth', () =>
      this.#queue.run(async () => {
        const previous = this.#owner ?? (await this.#stored.read(ENTRY.USER_ID));
        const store = () => this.#store(data);
        const isSame = previous === undefined || previous === data.userId;
        await (isSame && !currentSession().hasEnded ? store() : betweenSessions(store));
        currentSession().userId = data.userId;
      }),
    );
  }

  async #store(data: AuthData): Promise<void> {
    const restore = await this.#stored.createSnapshot();
    const owner = this.#owner;
    try {
      // The user id is written first, so that no other window uses the new token for its own user.
      await this.setUserId(data.userId);
      this.#setOwner(data.userId);
      await this.setAccessToken(data.accessToken);
      await this.setRefreshToken(data.refreshToken);
      await this.setExpiresAt(data.expiresAt);
    } catch (error) {
      this.#owner = owner;
      await restore();
      throw error;
    }
  }

  /** Signs out. Runs in the queue, or a save in progress would sign the user in again. */
  async clearAuthData(): Promise<void> {
    if (hasHandoffSessionRecord()) await betweenSessions(async () => clearHandoffSession());
    else await this.#clearStored(() => true);
  }

  /**
   * Ends the session with the refused token; without a token, ends a session that cannot be used. Keeps one
   * that was stored since. A refused view session counts as expired. Returns whether a session ended.
   */
  async endLostSession(refusedToken?: string): Promise<boolean> {
    return this.#queue.run(async () => {
      const view = readHandoffSession();
      const current = view?.token ?? (await this.#stored.read(ENTRY.ACCESS_TOKEN));
      const isOther = refusedToken === undefined ? current !== undefined : current !== refusedToken;
      if (isOther) return false;
      // Removing it would continue this page, which shows another account, in the user's own session.
      if (view) writeStoredSession({ ...view, expiresAt: new Date(0).toISOString() });
      else if (hasHandoffSessionRecord()) clearHandoffSession();
      else await this.#stored.remove();
      for (const listener of this.#lossListeners) listener();
      return true;
    });
  }

  /** Calls `listener` as soon as the session is lost, before another one can be stored. */
  onSessionLost(listener: () => void): () => void {
    this.#lossListeners.add(listener);
    return () => void this.#lossListeners.delete(listener);
  }

  /**
   * Binds the window to a user, or to the first one whose session it reads or stores: it then ignores
   * sessions of other users. Calls `onOtherUser` when another window signs the user out or signs in another
   * one.
   */
  bindToUser(user: string | undefined, onOtherUser: () => void): () => void {
    // The user of a view session is not the window's user.
    this.#owner = hasHandoffSessionRecord() ? undefined : user;
    this.#hasOwner = true;
    const stop = this.#stored.onOtherWindow(ENTRY.USER_ID, (userId) => {
      if (this.#owner === undefined || userId === this.#owner || hasHandoffSessionRecord()) return;
      endSession();
      onOtherUser();
    });
    return () => {
      stop();
      this.#owner = undefined;
      this.#hasOwner = false;
    };
  }

  /** Calls `listener` when another window has stored a complete session. */
  onStoredElsewhere(listener: () => void): () => void {
    return this.#stored.onOtherWindow(ENTRY.EXPIRES_AT, listener);
  }

  async refreshTokenIfNeeded(): Promise<boolean> {
    await ensureSessionHandoffReady();
    if (hasHandoffSessionRecord()) {
      if (!readHandoffSession()) notifyViewSessionExpired();
      return false;
    }
    return this.#read('refreshTokenIfNeeded', 'refresh token', false, undefined, async () => {
      if (!this.#tokenRefreshCallback || !(await this.isTokenExpiringSoon())) return false;
      const refreshToken = await this.getRefreshToken();
      if (!refreshToken) return false;
      await this.setAllAuthData(await this.#tokenRefreshCallback(refreshToken));
      return true;
    });
  }

  #setOwner(userId: string): void {
    if (this.#hasOwner) this.#owner = userId;
  }

  /** Returns nothing while the stored session belongs to another user. */
  async #readOwn(entry: typeof ENTRY.ACCESS_TOKEN | typeof ENTRY.USER_ID): Promise<string | undefined> {
    const value = await this.#stored.read(entry);
    const isOwn = this.#owner === undefined || (await this.#stored.read(ENTRY.USER_ID)) === this.#owner;
    return isOwn ? value : undefined;
  }

  async #waitForWrites(): Promise<void> {
    await ensureSessionHandoffReady();
    await this.#queue.settled().catch(() => undefined);
  }

  /**
   * Reads from the view session if there is one, else from the user's own. An expired view session shows a
   * notice and gives nothing.
   */
  async #fromViewOr<Value>(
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
      if (userId && this.#owner === undefined) this.#setOwner(userId);
      currentSession().userId ??= userId;
      return completeSession({ accessToken, refreshToken, userId, expiresAt });
    } catch (error) {
      console.error('AuthTokenStorage: Failed to get all auth data:', error);
      setTimeout(() => void this.#cleanUpAfterFailedRead(writes), 0);
      report('getAllAuthData', 'Failed to get all auth data', undefined, error);
      return undefined;
    }
  }

  async #cleanUpAfterFailedRead(writes: number): Promise<void> {
    try {
      await this.#clearStored(() => writes === this.#writes);
    } catch (error) {
      console.error('AuthTokenStorage: Failed to cleanup corrupted auth data:', error);
      const message = 'Failed to clear auth data after getAllAuthData error';
      report('getAllAuthData.clearAuthData', message, undefined, error);
    }
  }

  #clearStored(shouldClear: () => boolean): Promise<void> {
    return this.#change('clearAuthData', 'Failed to clear auth data', undefined, () =>
      this.#queue.run(async () => {
        if (!shouldClear()) return;
        await betweenSessions(async () => {
          await this.#stored.signOut();
          this.#owner = undefined;
        });
      }),
    );
  }

  #write(operation: string, what: string, entry: Entry, text: string): Promise<void> {
    this.#writes++;
    return this.#change(operation, `Failed to set ${what}`, entry, () => this.#stored.write(entry, text));
  }

  async #change(operation: string, message: string, key: string | undefined, work: () => Promise<void>) {
    try {
      await work();
    } catch (error) {
      throw report(operation, message, key, error);
    }
  }

  async #read<Value>(
    operation: string,
    what: string,
    fallback: Value,
    key: string | undefined,
    work: () => Promise<Value>,
  ): Promise<Value> {
    try {
      return await work();
    } catch (error) {
      report(operation, `Failed to ${what}`, key, error);
      return fallback;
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
