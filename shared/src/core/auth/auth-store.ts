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
   * The session, or null for a guest. After a session was lost it holds no tokens any more, but still the user's
   * id: the page stays as it is under the login gate until somebody signs in or out.
   */
  authData: AuthData | null;
  /** Whether there is a session to make requests with. */
  isAuthenticated: boolean;
  /** The stored session is being read. */
  loading: boolean;
  error: Error | null;
  setAuthData(data: AuthData): Promise<void>;
  clearAuthData(): Promise<void>;
  refreshToken(): Promise<boolean>;
  checkAuthStatus(): Promise<void>;
  setTokenRefreshCallback(callback: TokenRefreshCallback): void;
}

export interface AuthStore extends StoreApi<AuthContextValue> {
  /** Reads the stored session, once; what starts the page may do so before anything is drawn. */
  read(): Promise<void>;
  /** Reads it unless that was done, and follows its loss; gives the way to stop. */
  start(): () => void;
}

const ignore = (): void => undefined;

const withoutTokens = (data: AuthData | null): AuthData | null =>
  data && { ...data, accessToken: '', refreshToken: '' };

/** The screens' copy of the session, kept in step with the token store. */
export function createAuthStore(): AuthStore {
  const tokens = getGlobalAuthTokenStorage();

  const store = createStore<AuthContextValue>((set, get) => {
    const publish = (authData: AuthData | null) =>
      set({ authData, isAuthenticated: Boolean(authData?.accessToken) });

    /** Runs an operation; its failure is kept, logged and handed on. */
    const keepingError = async <Result>(failed: string, work: () => Promise<Result>): Promise<Result> => {
      set({ error: null });
      try {
        return await work();
      } catch (failure) {
        set({ error: failure as Error });
        console.error(failed, failure);
        throw failure;
      }
    };

    return {
      authData: null,
      isAuthenticated: false,
      loading: true,
      error: null,

      setAuthData(data) {
        const mine = bumpAuthLoadGeneration();
        return keepingError('Failed to set auth data:', async () => {
          // Who signs in where a view session has run out goes on as themselves.
          if (!isHandoffSessionActive()) {
            clearHandoffSession();
            removeViewSessionExpired();
          }
          await tokens.setAllAuthData(data);
          if (mine !== getAuthLoadGeneration()) return;
          publish(data);
          console.info('AuthContext: Auth data updated');
          if (data.accessToken) void nativeServices().push?.register().catch(ignore);
        });
      },

      clearAuthData() {
        const mine = bumpAuthLoadGeneration();
        return keepingError('Failed to clear auth data:', async () => {
          await tokens.clearAuthData();
          if (mine !== getAuthLoadGeneration()) return;
          publish(null);
          console.info('AuthContext: Auth data cleared');
          void nativeServices().push?.forget().catch(ignore);
        });
      },

      refreshToken: () =>
        keepingError('Failed to refresh token:', async () => {
          const refreshed = await tokens.refreshTokenIfNeeded();
          if (refreshed) await load(store);
          return refreshed;
        }).catch(() => false),

      checkAuthStatus: () =>
        keepingError('Failed to check auth status:', async () => {
          if (await tokens.checkAuthStatus()) await load(store);
          else publish(withoutTokens(get().authData));
        }).catch(() => undefined),

      setTokenRefreshCallback: (callback) => tokens.setTokenRefreshCallback(callback),
    };
  });

  const loseSession = () =>
    store.setState(({ authData }) => ({ authData: withoutTokens(authData), isAuthenticated: false }));

  let reading: Promise<void> | undefined;
  const read = () => (reading ??= load(store));
  return {
    ...store,
    read,
    start() {
      const stops = [
        tokens.onSessionLost(loseSession),
        // All that this window shows and holds is of a user who is no longer signed in. Who would rather finish an upload than
        // load it anew does nothing more in that one's name.
        tokens.keepToOneUser(store.getState().authData?.userId, () => {
          loseSession();
          window.location.reload();
        }),
        // A window without a session takes part in a sign-in that happens in another; the session of one that has one may
        // count no longer, and answers are asked for with it.
        tokens.onStoredElsewhere(() => void (store.getState().isAuthenticated ? renew(store) : load(store))),
        store.subscribe(handOverPages),
      ];
      void read();
      return () => stops.forEach((stop) => stop());
    },
  };
}

/** Pages that the host embeds stay signed in as long as the user does. */
function handOverPages({ authData }: AuthContextValue, before: AuthContextValue): void {
  const [user = null, former = null] = [authData?.userId, before.authData?.userId];
  if (user === former || !getHostBridge()) return;
  void import('./embedded-pages').then(({ assignPagesToUser }) => assignPagesToUser(user, former));
}

/** Takes the user's newest session without a sign of it. */
async function renew({ setState }: StoreApi<AuthContextValue>): Promise<void> {
  const generation = getAuthLoadGeneration();
  const authData = await getGlobalAuthTokenStorage().getAllAuthData();
  if (authData && generation === getAuthLoadGeneration()) setState({ authData });
}

/** Reads the stored session; a sign-in or sign-out that happened meanwhile wins. */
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
  } catch (failure) {
    setState({ error: failure as Error });
    console.error('AuthContext: Failed to get auth data:', failure);
    if (!(failure as Error).message.includes('timeout') || !isCurrent()) return;
    console.warn('AuthContext: Clearing potentially corrupted auth data due to timeout');
    await tokens.clearAuthData().catch((reason: unknown) => {
      console.error('AuthContext: Failed to clear auth data after timeout:', reason);
    });
    if (isCurrent()) publish(null);
  } finally {
    setState({ loading: false });
    setAuthSessionLoading(false);
  }
}
