import type { StoreApi } from 'zustand';
import {
  convertSessionToAuthData,
  loginWithOtp,
  loginWithWechatCode,
  loginWithWechatWebCode,
  sendOtp,
  signIn,
  type AuthContextValue,
  type LoginSession,
} from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { OTP_LENGTH } from '@/design/controls/otp';
import { showGlobalToast } from '@/design/theme';
import { parseJsonObject } from '@/platform/json-object';
import { latestRun } from '@/platform/latest-run';
import { RESEND_SECONDS, type createCountdown } from '@/platform/time/countdown';
import { navigation } from '@/routing/navigation';
import { accountAddress, addressError, signsInByPassword } from './account-address';
import { failureText } from './failure-text';
import { storeSession, continueAfterSignIn } from './finish-sign-in';
import type { LoginState } from './login-state';
import type { PhoneNavigator } from '@/routing/phone-navigator';

const LAST_CODE = 'sw.sign_in.last_code';
/** The service has sent a code to this address less than a minute ago. */
const TOO_SOON = 429;
const SEND_FAILED = '发送验证码时发生错误，请重试';
const LOGIN_FAILED = '登录时发生错误，请稍后重试';
const WECHAT_FAILED = '微信登录失败，请稍后重试';
const PROVIDER_FAILED = '登录失败，请稍后重试';

type Steps =
  | 'handleMobileNextStep'
  | 'handleSendOtp'
  | 'handleLogin'
  | 'exchangeWechatCodeAndLogin'
  | 'handleOAuthResult';

interface Dependencies {
  store: StoreApi<LoginState>;
  auth: StoreApi<AuthContextValue>;
  countdown: ReturnType<typeof createCountdown>;
  /** Whether the user has left the sign-in. */
  hasLeft(): boolean;
}

/** The actions of the sign-in screens. */
export function createSignInSteps({
  store,
  auth,
  countdown,
  hasLeft,
}: Dependencies): Pick<LoginState, Steps> {
  const { getState: get, setState: set } = store;
  const { setError } = get();
  /** When a code was last sent to each address. */
  const sentAt = new Map<string, number>();
  const secondsLeft = (to: string): number => {
    const seconds = RESEND_SECONDS - Math.ceil((Date.now() - (sentAt.get(to) ?? 0)) / 1000);
    // A larger value means that the clock was set back.
    return Math.min(seconds, RESEND_SECONDS);
  };
  const sending = latestRun();
  // Phones may reload the page while the user reads the code in another app.
  const lastCode = parseJsonObject(readItemSync('sessionStorage', LAST_CODE));
  const { to: lastTo, at: lastAt } = lastCode ?? {};
  if (typeof lastTo === 'string' && typeof lastAt === 'number' && lastAt <= Date.now())
    sentAt.set(lastTo, lastAt);
  const recipient = () => Object.values(accountAddress(get().loginMethod, get().loginForm)).join(' ');

  /** Sends a code. Returns the error text, or undefined on success. */
  async function sendCode(fallbackText: string): Promise<string | undefined> {
    const { loginMethod, loginForm } = get();
    const invalidText = addressError(loginMethod, loginForm);
    setError(invalidText);
    if (invalidText) return invalidText;
    set({ isSendingOtp: true });
    const recipientKey = recipient();
    const isLatest = sending.start();
    try {
      const result = await sendOtp(accountAddress(loginMethod, loginForm));
      // If a code was sent here, this rejection means that it is still valid.
      const isSent = result.error === undefined || (result.status === TOO_SOON && sentAt.has(recipientKey));
      const requestedAt = Date.now() - (RESEND_SECONDS - result.waitSeconds) * 1000;
      if (isSent) sentAt.set(recipientKey, requestedAt);
      // The user has changed the address or the method meanwhile.
      if (!isLatest() || recipientKey !== recipient()) return fallbackText;
      if (isSent) {
        writeItemSync('sessionStorage', LAST_CODE, JSON.stringify({ to: recipientKey, at: requestedAt }));
        countdown.start(result.waitSeconds);
        if (result.notice) showGlobalToast(result.notice, 'info');
        return undefined;
      }
      console.error('Send OTP error:', result.error);
      setError(failureText(result, fallbackText));
      return fallbackText;
    } catch (error) {
      console.error('Send OTP error:', error);
      setError(SEND_FAILED);
      return SEND_FAILED;
    } finally {
      if (isLatest()) set({ isSendingOtp: false });
    }
  }

  /**
   * Stores the session of a result and opens the page that the user has requested. Returns false if there is no
   * session.
   */
  async function finishSignIn(result: ApiResult<LoginSession>, navigator?: PhoneNavigator): Promise<boolean> {
    const session = result.error === undefined ? convertSessionToAuthData(result.data) : null;
    if (!session) return false;
    writeItemSync('sessionStorage', LAST_CODE, null);
    const route = navigation.getCurrentRoute();
    await storeSession(auth.getState().setAuthData, session, get().agreedToTerms);
    await continueAfterSignIn(hasLeft, route);
    navigator?.reset({ index: 0, routes: [{ name: 'MainTabs' }] });
    get().setDesktopLoginStep('emailPhone');
    return true;
  }

  async function handleWechatLoginResult(
    result: ApiResult<LoginSession>,
    navigator?: PhoneNavigator,
  ): Promise<boolean> {
    if (await finishSignIn(result, navigator)) return true;
    setError(result.error === undefined ? WECHAT_FAILED : failureText(result, WECHAT_FAILED), 'otherMethods');
    return false;
  }

  return {
    async handleMobileNextStep(navigator, { skipNavigation = false } = {}) {
      const { loginMethod, loginForm, isSendingOtp } = get();
      if (isSendingOtp) return SEND_FAILED;
      // A recent code is still valid, and the service would reject another request so soon.
      const secondsUntilResend = secondsLeft(recipient());
      const hasCode = secondsUntilResend > 0;
      if (hasCode) {
        setError();
        countdown.start(secondsUntilResend);
      }
      const needsCode = !hasCode && !signsInByPassword(loginMethod, loginForm);
      const errorText = needsCode ? await sendCode('发送验证码失败') : undefined;
      if (errorText || skipNavigation) return errorText;
      navigator?.navigate('OtpCode');
      if (!hasLeft()) navigation.navigate('/otp-code');
    },

    async handleSendOtp() {
      const { loginMethod, loginForm, isSendingOtp } = get();
      if (isSendingOtp) return;
      if (loginForm.email || loginForm.phone) await sendCode('发送验证码失败, 请稍后重试');
      else setError(loginMethod === 'email' ? '请输入邮箱地址' : '请输入手机号码');
    },

    async handleLogin(code = get().loginForm.otpCode, navigator) {
      const { agreedToTerms, loginMethod, loginForm, isLoggingIn } = get();
      if (isLoggingIn) return;
      if (!agreedToTerms) return setError('请同意用户协议和隐私政策');
      if (!code || !(loginForm.email || loginForm.phone)) return setError('请填写邮箱/手机号和验证码');
      const wrong = addressError(loginMethod, loginForm);
      setError(wrong);
      if (wrong) return;
      const byPassword = signsInByPassword(loginMethod, loginForm);
      if (!byPassword && code.length !== OTP_LENGTH) return;
      set({ isLoggingIn: true });
      try {
        const { type, ...address } = accountAddress(loginMethod, loginForm);
        const result = byPassword
          ? await signIn({ ...address, password: code })
          : await loginWithOtp({ type, ...address, token: code });
        if (result.error === undefined) {
          // The code is used up: signing in again needs another one.
          sentAt.delete(recipient());
          if (!(await finishSignIn(result, navigator))) throw new Error('The response names no user');
        } else {
          console.error('Login failed:', result.error);
          setError(failureText(result, LOGIN_FAILED));
        }
      } catch (error) {
        console.error('Login error:', error);
        setError(LOGIN_FAILED);
      } finally {
        set({ isLoggingIn: false });
      }
    },

    async exchangeWechatCodeAndLogin(code, navigator, kind = 'web') {
      set({ isWechatAuthLoading: true });
      setError();
      try {
        const exchange = kind === 'native' ? loginWithWechatCode : loginWithWechatWebCode;
        return await handleWechatLoginResult(await exchange({ code }), navigator);
      } catch (error) {
        console.error('[LoginContext] WeChat code exchange error:', error);
        setError(WECHAT_FAILED, 'otherMethods');
        return false;
      } finally {
        set({ isWechatAuthLoading: false });
      }
    },

    async handleOAuthResult(accessToken, refreshToken, expiresAt) {
      set({ isLoggingIn: true });
      try {
        const { signInWithProviderTokens } = await import('./provider-sign-in');
        const session = await signInWithProviderTokens(accessToken, refreshToken, expiresAt);
        if (!session) {
          showGlobalToast(PROVIDER_FAILED);
          return setError(PROVIDER_FAILED, 'otherMethods');
        }
        const route = navigation.getCurrentRoute();
        await storeSession(auth.getState().setAuthData, session, get().agreedToTerms);
        await continueAfterSignIn(hasLeft, route);
        get().setDesktopLoginStep('emailPhone');
      } catch (error) {
        console.error('Complete OAuth login error:', error);
        setError(PROVIDER_FAILED, 'otherMethods');
      } finally {
        set({ isLoggingIn: false });
      }
    },
  };
}
