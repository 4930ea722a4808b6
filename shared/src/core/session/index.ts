export { getGlobalAuthTokenStorage } from './global-token-store';
export { hasHandoffSessionRecord, isHandoffSessionActive } from './handoff-record';
export { setAuthSessionHydrating, shouldSuppressUnauthorizedRedirect } from './session-flags';
