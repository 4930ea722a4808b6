export type { AuthData } from './auth-data';
export { createAuthTokenStorage, getGlobalAuthTokenStorage } from './global-token-store';
export { ensureSessionHandoffReady, isViewSessionReadonlyResponse } from './handoff';
export { notifyViewSessionExpired, notifyViewSessionReadonly } from './handoff-notices';
export {
  clearHandoffSession,
  hasHandoffSessionRecord,
  isHandoffSessionActive,
  readHandoffSession,
} from './handoff-record';
export {
  bumpAuthLoadGeneration,
  getAuthLoadGeneration,
  setAuthSessionHydrating,
  setAuthSessionLoading,
  shouldSuppressUnauthorizedRedirect,
} from './session-flags';
export { AuthTokenStorageImpl, type TokenRefreshCallback } from './token-store';
