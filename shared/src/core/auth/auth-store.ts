import { createStore, type StoreApi } from 'zustand/vanilla';
import { getHostBridge } from '@/platform/host-bridge';
import { afterFirstScreen } from '@/platform/later-part';
import { nativeServices } from '@/platform/native-services';
import type { AuthData } from '../session/auth-data';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { removeViewSessionExpired } from '../session/handoff-notices';
import { clearHandoffSession, isHandoffSessionActive } from '../session/handoff-record';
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
  clearAuthData(): Promise<void>;
  refreshToken(): Promise<boolean>;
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

/** Creates the store with the session for React components, synchronised with the token store. */
export function createAuthStore(): AuthStore {
  const tokens = getGlobalAuthTokenStorage();

  const store = createStore<AuthContextValue>((set, get) => {
    const publish = (authData: AuthData | null) =>
      set({ authData, isAuthenticated: Boolean(authData?.accessToken) });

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
          // An expired view session must not hide the user's own session.
          if (!isHandoffSessionActive()) {
            clearHandoffSession();
            removeViewSessionExpired();
          }
          await tokens.setAllAuthData(data);
          if (generation !== getAuthLoadGeneration()) return;
          publish(data);
          console.info('AuthContext: Auth data updated');
          if (data.accessToken) void nativeServices().push?.register().catch(ignore);
        });
      },

      clearAuthData() {
        const generation = bumpAuthLoadGeneration();
        return reportErrors('Failed to clear auth data:', async () => {
          await tokens.clearAuthData();
          if (generation !== getAuthLoadGeneration()) return;
          publish(null);
          console.info('AuthContext: Auth data cleared');
          void nativeServices().push?.forget().catch(ignore);
        });
      },

      refreshToken: () =>
        reportErrors('Failed to refresh token:', async () => {
          const refreshed = await tokens.refreshTokenIfNeeded();
          if (refreshed) await load(store);
          return refreshed;
        }).catch(() => false),

      checkAuthStatus: () =>
        reportErrors('Failed to check auth status:', async () => {
          if (await tokens.checkAuthStatus()) await load(store);
          else publish(withoutTokens(get().authData));
        }).catch(() => undefined),

      setTokenRefreshCallback: (callback) => tokens.setTokenRefreshCallback(callback),
    };
  });

  const onSessionLost = () =>
    store.setState(({ authData }) => ({ authData: withoutTokens(authData), isAuthenticated: false }));

  let reading: Promise<void> | undefined;
  const read = () => (reading ??= load(store));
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
        tokens.onStoredElsewhere(() => void (store.getState().isAuthenticated ? renew(store) : load(store))),
        store.subscribe(updateEmbeddedPages),
      ];
      void read();
      return () => stops.forEach((stop) => stop());
    },
  };
}

/** Keeps embedded pages signed in for as long as the user is. */
function updateEmbeddedPages({ authData }: AuthContextValue, before: AuthContextValue): void {
  const [user = null, previous = null] = [authData?.userId, before.authData?.userId];
  if (user === previous || !getHostBridge()) return;
  void import('./embedded-pages').then(({ assignPagesToUser }) => assignPagesToUser(user, previous));
}

/** Reads the user's renewed session without showing a loading state. */
async function renew({ setState }: StoreApi<AuthContextValue>): Promise<void> {
  const generation = getAuthLoadGeneration();
  const authData = await getGlobalAuthTokenStorage().getAllAuthData();
  if (authData && generation === getAuthLoadGeneration()) setState({ authData });
}

/** Reads the stored session, unless the user signs in or out meanwhile. */
async function load({ getState, setState }: StoreApi<AuthContextValue>): Promise<void> {
  const tokens = getGlobalAuthTokenStorage();
  const generation = getAuthLoadGeneration();
  const isCurrent = () => generation === getAuthLoadGeneration();
  const publish = (authData: AuthData | null) =>
    setState({ authData, isAuthenticated: Boolean(authData?.accessToken) });
  setAuthSessionLoading(true);
  setState({ loading: true, error: null });
  try {
    const data = await tokens.getAllAuthData();
    console.info('AuthContext: Auth data loaded');
    if (!isCurrent()) return;
    publish(data ?? withoutTokens(getState().authData));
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
    if (isCurrent()) publish(null);
  } finally {
    setState({ loading: false });
    setAuthSessionLoading(false);
  }
}
