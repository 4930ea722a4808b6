export type { AuthData } from '../session/auth-data';
export {
  bumpAuthLoadGeneration,
  getAuthLoadGeneration,
  setAuthSessionHydrating,
  setAuthSessionLoading,
  shouldSuppressUnauthorizedRedirect,
} from '../session/session-flags';
export { createAuthStore, type AuthContextValue, type AuthStore } from './auth-store';
export { AuthProvider, useAuthContext, useAuthStore, useOptionalAuthStore } from './AuthProvider';
export { defineAccountStore, type AccountStore } from './account-store';
export { refreshAuthDataIfExpiring, refreshSupabaseSession } from './backend-session';
export * from './binding-api';
export { convertSessionToAuthData, type LoginSession } from './login-session';
export * from './sign-in-api';
export {
  canRecordWebsiteJourney,
  recordWebsiteAccount,
  rememberWebsiteSignupProof,
  type SiteJourneyEventName,
} from './site-journey';
export * from './wechat-address';
export {
  isWechatBindWindow,
  parseWechatOAuthCallback,
  resolveWechatOAuthErrorMessage,
  verifyWechatOAuthState,
} from './wechat-authorization';
export { runWechatWebAccountBind, type WechatBindCallbacks } from './wechat-bind';
export {
  requestWechatCode,
  requestWechatCodeFromHost,
  requestWechatCodeFromPopup,
  type WechatCodeResult,
} from './wechat-code';
