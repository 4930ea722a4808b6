import { createStore, type StoreApi } from 'zustand/vanilla';
import { getHostBridge } from '@/platform/host-bridge';
import { afterFirstScreen } from '@/platform/later-part';
import { nativeServices } from '@/platform/native-services';
import type { AuthData } from '../session/auth-data';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { removeViewSessionExpired } from '../session/handoff-notices';
import {
  clearHandoffSession,
  hasHandoffSessionRecord,
  isHandoffSessionActive,
} from '../session/handoff-record';
import {
  bumpAuthLoadGeneration,
  getAuthLoadGeneration,
  setAuthSessionLoading,
} from '../session/session-flags';
import type { TokenRefreshCallback } from '../session/token-store';

export interface AuthContextValue {
  /**
   * The session, or null for a guest. After the session is lost, the tokens are empty but the user id stays:
   * the page remains unchanged under the login gate until the user signs in or out.
   */
  authData: AuthData | null;
  /** Whether requests can be sent with this session. */
  isAuthenticated: boolean;
  /** Whether the stored session is being read. */
  loading: boolean;
  error: Error | null;
  setAuthData(data: AuthData): Promise<void>;
  /** Signs out. In a view session, only ends that one: the user's own session continues. */
  clearAuthData(): Promise<void>;
  /** Asks the service for a new token if the current one expires soon. Returns whether there is a new one. */
  refreshToken(): Promise<boolean>;
  /** Reads the stored session again. */
  checkAuthStatus(): Promise<void>;
  setTokenRefreshCallback(callback: TokenRefreshCallback): void;
}

export interface AuthStore extends StoreApi<AuthContextValue> {
  /** Reads the stored session, once. Can be called before the first render. */
  read(): Promise<void>;
  /** Reads the session if necessary and listens for its loss. Returns a function to stop. */
  start(): () => void;
}

const ignore = (): void => undefined;

const withoutTokens = (data: AuthData | null): AuthData | null =>
  data && { ...data, accessToken: '', refreshToken: '' };

const toState = (authData: AuthData | null) => ({
  authData,
  isAuthenticated: Boolean(authData?.accessToken),
});

/**
 * Creates the store with the session for React components, synchronised with the token store. The "load generation"
 * changes with every sign-in and sign-out; an operation that finds another one than at its start is outdated.
 */
export function createAuthStore(): AuthStore {
  const tokens = getGlobalAuthTokenStorage();

  const store = createStore<AuthContextValue>((set, get) => {
    /** Runs an operation; stores, logs and rethrows its error. */
    const reportErrors = async <Result>(failed: string, work: () => Promise<Result>): Promise<Result> => {
      set({ error: null });
      try {
        return await work();
      } catch (error) {
        set({ error: error as Error });
        console.error(failed, error);
        throw error;
      }
    };

    return {
      authData: null,
      isAuthenticated: false,
      loading: true,
      error: null,

      setAuthData(data) {
        const generation = bumpAuthLoadGeneration();
        return reportErrors('Failed to set auth data:', async () => {
          // An expired view session (of another user's account, see `session/handoff.ts`) would hide the new one.
          if (!isHandoffSessionActive()) {
            clearHandoffSession();
            removeViewSessionExpired();
          }
          await tokens.setAllAuthData(data);
          if (generation !== getAuthLoadGeneration()) return;
          set(toState(data));
          console.info('AuthContext: Auth data updated');
          if (data.accessToken) void nativeServices().push?.register().catch(ignore);
        });
      },

      clearAuthData() {
        const generation = bumpAuthLoadGeneration();
        return reportErrors('Failed to clear auth data:', async () => {
          const wasView = hasHandoffSessionRecord();
          await tokens.clearAuthData();
          if (generation !== getAuthLoadGeneration()) return;
          set(toState(null));
          console.info('AuthContext: Auth data cleared');
          void nativeServices().push?.forget().catch(ignore);
          if (!wasView) return;
          // From now on, requests use the user's own session again.
          removeViewSessionExpired();
          await loadSession(store);
        });
      },

      refreshToken: () =>
        reportErrors('Failed to refresh token:', async () => {
          const refreshed = await tokens.refreshTokenIfNeeded();
          if (refreshed) await loadSession(store);
          return refreshed;
        }).catch(() => false),

      checkAuthStatus: () =>
        reportErrors('Failed to check auth status:', async () => {
          if (await tokens.checkAuthStatus()) await loadSession(store);
          else set(toState(withoutTokens(get().authData)));
        }).catch(() => undefined),

      setTokenRefreshCallback: (callback) => tokens.setTokenRefreshCallback(callback),
    };
  });

  const onSessionLost = () =>
    store.setState(({ authData }) => ({ authData: withoutTokens(authData), isAuthenticated: false }));

  let reading: Promise<void> | undefined;
  const read = () => (reading ??= loadSession(store));
  return {
    ...store,
    read,
    start() {
      const stops = [
        tokens.onSessionLost(onSessionLost),
        // Another window has signed in another user, so this one starts again. If the user stays to finish an
        // upload, requests are at least no longer sent in the former user's name.
        tokens.bindToUser(store.getState().authData?.userId, () => {
          onSessionLost();
          window.location.reload();
        }),
        // A window without a session takes over a sign-in from another one; a signed-in window takes over the
        // renewed session, as its own may no longer be valid.
        tokens.onStoredElsewhere(
          () => void (store.getState().isAuthenticated ? adoptRenewedSession(store) : loadSession(store)),
        ),
        store.subscribe(updateEmbeddedPages),
      ];
      void read();
      return () => stops.forEach((stop) => stop());
    },
  };
}

/** Clears the cookies of web pages inside the client when the user changes, as some of them receive the session. */
function updateEmbeddedPages({ authData }: AuthContextValue, before: AuthContextValue): void {
  const [user = null, previous = null] = [authData?.userId, before.authData?.userId];
  if (user === previous || !getHostBridge()) return;
  void import('./embedded-pages').then(({ assignPagesToUser }) => assignPagesToUser(user, previous));
}

/** Reads the session that another window has renewed, without showing a loading state. */
async function adoptRenewedSession({ setState }: StoreApi<AuthContextValue>): Promise<void> {
  const generation = getAuthLoadGeneration();
  const authData = await getGlobalAuthTokenStorage().getAllAuthData();
  if (authData && generation === getAuthLoadGeneration()) setState({ authData });
}

/** Reads the stored session, unless the user signs in or out meanwhile. */
async function loadSession({ getState, setState }: StoreApi<AuthContextValue>): Promise<void> {
  const tokens = getGlobalAuthTokenStorage();
  const generation = getAuthLoadGeneration();
  const isCurrent = () => generation === getAuthLoadGeneration();
  setAuthSessionLoading(true);
  setState({ loading: true, error: null });
  try {
    const data = await tokens.getAllAuthData();
    console.info('AuthContext: Auth data loaded');
    if (!isCurrent()) return;
    setState(toState(data ?? withoutTokens(getState().authData)));
    if (data)
      afterFirstScreen(async () =>
        (await import('./site-journey')).recordWebsiteAccount(data, 'account_linked'),
      );
  } catch (error) {
    setState({ error: error as Error });
    console.error('AuthContext: Failed to get auth data:', error);
    if (!(error as Error).message.includes('timeout') || !isCurrent()) return;
    console.warn('AuthContext: Clearing potentially corrupted auth data due to timeout');
    await tokens.clearAuthData().catch((clearError: unknown) => {
      console.error('AuthContext: Failed to clear auth data after timeout:', clearError);
    });
    if (isCurrent()) setState(toState(null));
  } finally {
    setState({ loading: false });
    setAuthSessionLoading(false);
  }
}
