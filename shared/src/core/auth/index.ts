export type { AuthData } from '../session/auth-data';
export { setAuthSessionHydrating } from '../session/session-flags';
export { createAuthStore, type AuthContextValue, type AuthStore } from './auth-store';
export { AuthProvider, useAuthContext, useAuthStore, useIsGuest, useOptionalAuthStore } from './AuthProvider';
export { defineAccountStore, type AccountStore } from './account-store';
export { refreshAuthDataIfExpiring } from './backend-session';
export * from './binding-api';
export { convertSessionToAuthData, type LoginSession } from './login-session';
export type { CodeResult } from './request-code';
export { hasEndedDespiteError } from './session-end';
export * from './sign-in-api';
export { recordWebsiteAccount } from './site-journey';
export * from './wechat-address';
export {
  isWechatBindWindow,
  parseWechatOAuthCallback,
  resolveWechatOAuthErrorMessage,
  verifyWechatOAuthState,
} from './wechat-authorization';
export { runWechatWebAccountBind } from './wechat-bind';
export { requestWechatCodeFromHost, type WechatCodeFailure } from './wechat-code';
