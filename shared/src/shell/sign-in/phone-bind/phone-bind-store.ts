/*
 * Holds the state of the phone-binding dialog and talks to the service for it. On the
 * existing-account path a complete number is looked up after a pause, a code is requested for the
 * account found, and submitting merges the current account into it and stores the session that
 * comes back. On the new-number path a code is requested and the number is bound to the current
 * account. Both paths share one form, one countdown and runRequest; latestRun tells current
 * requests from stale ones. Success resets the form and calls onBound.
 */
import { createStore, type StoreApi } from 'zustand';
import {
  bindAccount,
  convertSessionToAuthData,
  hasEndedDespiteError,
  sendBindOtp,
  wechatBindAccount,
  wechatBindLookup,
  wechatBindSendOtp,
  type AuthContextValue,
  type AuthData,
  type CodeResult,
  type WechatBindAccount,
} from '@/core/auth';
import { getUserInfo, type ApiResult } from '@/core/http';
import { isLostOrRefused, resolveOutcome } from '@/core/http/lost-response';
import { transferDrafts } from '@/core/storage/transfer-drafts';
import { OTP_LENGTH, readOneTimeCode } from '@/design/controls/otp';
import { showGlobalToast } from '@/design/theme';
import { cleanPhoneText } from '@/design/values/phone-text';
import { triggerUzoLogoutEvent } from '@/navigation/sign-out';
import type { UserInfo } from '@/navigation/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { latestRun } from '@/platform/latest-run';
import { validatePhone } from '../store/account-address';
import { COUNTRY_CODE } from '../store/login-state';
import { createCountdown } from '@/platform/time/countdown';
import { failureText } from '../store/failure-text';

/**
 * The wait starts again when the number changes, so typing on within 500 ms sends no lookup for
 * the earlier text.
 */
export const LOOKUP_DEBOUNCE_MS = 500;
const CODE_INCOMPLETE = '请输入6位验证码';
const PHONE_INVALID = '请输入有效的手机号码';

/**
 * What openStep resets. The step is not among it, as openStep sets that afterwards.
 */
const EMPTY = {
  phone: '',
  otpCode: '',
  errorMessage: '',
  /** The field that shows the error. */
  errorField: 'phone' as 'phone' | 'otpCode',
  isLookingUp: false,
  isSendingOtp: false,
  isSubmitting: false,
  otpCountdown: 0,
  lookupResult: null as WechatBindAccount | null,
};
type PhoneBindStep = 'intro' | 'bindExisting' | 'bindNew';

export interface PhoneBindState extends Readonly<typeof EMPTY> {
  step: PhoneBindStep;
  /** Opens a panel with empty fields. */
  openStep(step: PhoneBindStep): void;
  resetToIntro(): void;
  setPhone(phone: string): void;
  setOtpCode(code: string): void;
  sendExistingOtp(): Promise<void>;
  submitExistingBind(): Promise<void>;
  sendNewOtp(): Promise<void>;
  submitNewBind(): Promise<void>;
}

/** Moves the drafts of one account to the other as soon as the other signs in, before its stores read them. */
function transferDraftsAtSignIn(auth: StoreApi<AuthContextValue>, from: string, to: string): void {
  const stop = auth.subscribe(({ authData, isAuthenticated }) => {
    // zustand calls this on changes, not at subscription, so it has to be registered before the
    // sign-in it waits for. Another account signing in leaves it waiting.
    if (!isAuthenticated || authData?.userId !== to) return;
    stop();
    transferDrafts(from, to).catch(() => undefined);
  });
}

interface PhoneBindCallbacks {
  onBound: () => void;
  /** The accounts may have been merged, but the new session is missing. The user has been signed out. */
  onSessionEnded: (phone: string) => void;
}

/** Merges the account into an older one that has a phone number, or binds a number to it. */
export function createPhoneBindStore(
  auth: StoreApi<AuthContextValue>,
  { onBound, onSessionEnded }: PhoneBindCallbacks,
) {
  const session = (): AuthData | null => {
    const { authData } = auth.getState();
    return authData?.accessToken ? authData : null;
  };
  let lookupTimer: ReturnType<typeof setTimeout> | undefined;
  // Separate runs, because a changed number makes a pending code request stale but not a pending
  // submission.
  const sending = latestRun();
  const submitting = latestRun();
  const store = createStore<PhoneBindState>((set, get) => {
    const fail = (errorMessage: string, errorField: PhoneBindState['errorField'] = 'phone') =>
      set({ errorMessage, errorField });
    const number = () => COUNTRY_CODE + get().phone;

    /** Awaits a request with its flag set. Returns its data, or null after showing the error. */
    async function runRequest<Data>(
      flag: 'isSendingOtp' | 'isSubmitting',
      request: Promise<ApiResult<Data>>,
      fallbackText: string,
    ): Promise<{ data: Data } | null> {
      const isCurrent = (flag === 'isSendingOtp' ? sending : submitting).start();
      set({ [flag]: true, errorMessage: '' });
      const result = await request;
      if (isCurrent()) set({ [flag]: false });
      // A binding counts even if it is stale; a code for another number does not.
      else if (flag === 'isSendingOtp') return null;
      if (result.error === undefined) return result;
      // A stale failure is dropped, since the form it belonged to has been reset or serves a newer
      // request. Submission errors appear at the code field, errors of sending a code at the phone
      // field.
      if (isCurrent()) fail(failureText(result, fallbackText), flag === 'isSubmitting' ? 'otpCode' : 'phone');
      return null;
    }

    // Cancelling makes the pending request stale, and a stale request leaves its flag alone, so
    // the flag is cleared here.
    const resetCode = () => {
      sending.cancel();
      countdown.stop();
      set({ isSendingOtp: false, otpCountdown: 0 });
    };
    async function sendCode(request: Promise<CodeResult>): Promise<void> {
      const { phone } = get();
      await runRequest('isSendingOtp', request, '发送验证码失败');
      // Awaits the same promise again, which sends nothing new. waitSeconds counts even if
      // runRequest returned null, so a response with an error can start the countdown too.
      const { waitSeconds, notice } = await request;
      if (!waitSeconds || get().phone !== phone) return;
      countdown.start(waitSeconds);
      if (notice) showGlobalToast(notice, 'info');
    }

    async function lookUp(phone: string): Promise<void> {
      const authData = session();
      if (!authData) return;
      set({ isLookingUp: true, errorMessage: '', lookupResult: null });
      const result = await wechatBindLookup({ phone: COUNTRY_CODE + phone }, authData);
      // Ignores the response for an earlier number: it would merge into another person's account.
      if (get().phone !== phone || get().step !== 'bindExisting') return;
      // A stale response returns above without clearing isLookingUp, which setPhone or openStep
      // has done already.
      set({ isLookingUp: false, lookupResult: result.error === undefined ? result.data : null });
      if (result.error !== undefined) fail(failureText(result, '查询账号失败'));
    }

    const resetFormState = () => {
      clearTimeout(lookupTimer);
      resetCode();
      // Silences a pending submission but does not undo it: if it succeeds, runRequest still
      // returns its data and the binding is completed.
      submitting.cancel();
      set(EMPTY);
    };
    const finish = () => {
      get().resetToIntro();
      onBound();
    };

    return {
      ...EMPTY,
      step: 'intro',
      openStep(step) {
        resetFormState();
        set({ step });
      },
      resetToIntro: () => get().openStep('intro'),
      setPhone(phone) {
        if (phone === get().phone) return;
        // The countdown belongs to the previous number.
        resetCode();
        set({ phone, errorMessage: '' });
        if (get().step !== 'bindExisting') return;
        clearTimeout(lookupTimer);
        // Removed at once, not when the next lookup answers, so that in between nothing can be
        // submitted against the previous number's account.
        set({ lookupResult: null, isLookingUp: false });
        // Incomplete input is not looked up: 13800000001 passes, 1380000000 with its ten digits
        // does not.
        if (validatePhone(phone)) lookupTimer = setTimeout(() => void lookUp(phone), LOOKUP_DEBOUNCE_MS);
      },
      setOtpCode: (code) => set({ otpCode: readOneTimeCode(code), errorMessage: '' }),

      async sendExistingOtp() {
        const authData = session();
        const user_id = get().lookupResult?.user_id;
        if (!authData || !user_id) return fail('请先输入手机号并确认账号信息');
        await sendCode(wechatBindSendOtp({ user_id }, authData));
      },
      async submitExistingBind() {
        const authData = session();
        // Read before the first await, because the form may be reset while the request runs.
        const { lookupResult, otpCode: otp, phone } = get();
        if (!authData || !lookupResult?.user_id) return fail('请先完成账号查询');
        if (otp.length !== OTP_LENGTH) return fail(CODE_INCOMPLETE, 'otpCode');
        const { user_id } = lookupResult;
        // Carries the second result out of the chain, as runRequest hands back the response's data
        // or null and nothing more.
        let hasEnded = false;
        // Checked as a part of the request, during which the form is disabled.
        const request = wechatBindAccount({ user_id, otp }, authData).then(async (response) => {
          hasEnded = await hasEndedDespiteError(authData, response);
          return response;
        });
        const result = await runRequest('isSubmitting', request, '绑定失败');
        // If the user has signed out or changed accounts during the request, the session is left
        // as it is.
        if (hasEnded && auth.getState().authData?.userId === authData.userId) {
          // Subscribes before the sign-out, and uses the looked-up user_id because there is no new
          // session to name the account.
          transferDraftsAtSignIn(auth, authData.userId, user_id);
          triggerUzoLogoutEvent();
          await auth.getState().clearAuthData();
          return onSessionEnded(phone);
        }
        // Does nothing if the user has signed out meanwhile.
        if (!result || session()?.userId !== authData.userId) return;
        const merged = convertSessionToAuthData(result.data);
        try {
          // Thrown so that a missing session and a failed setAuthData end in the same error text.
          if (!merged) throw new Error('The response contains no session');
          // Must precede setAuthData, whose change of the session triggers the transfer.
          transferDraftsAtSignIn(auth, authData.userId, merged.userId);
          await auth.getState().setAuthData(merged);
        } catch (error) {
          console.error('[phone-bind] Storing the merged session failed:', error);
          return fail('绑定失败', 'otpCode');
        }
        finish();
      },

      async sendNewOtp() {
        const authData = session();
        if (!authData) return;
        if (!validatePhone(get().phone)) return fail(PHONE_INVALID);
        await sendCode(sendBindOtp({ type: 'phone', phone: number() }, authData));
      },
      async submitNewBind() {
        const authData = session();
        const { phone, otpCode: otp } = get();
        if (!authData) return;
        if (!validatePhone(phone)) return fail(PHONE_INVALID);
        if (otp.length !== OTP_LENGTH) return fail(CODE_INCOMPLETE, 'otpCode');
        // After a lost or refused response the profile decides: if its cleaned phone equals the
        // typed one, the number was bound and the submission succeeds. A mismatch yields
        // undefined, not false.
        const request = bindAccount({ type: 'phone', phone: number(), otp }, authData).then((response) =>
          resolveOutcome<unknown, UserInfo>(
            response,
            () => getUserInfo(authData.userId, authData.accessToken),
            (user) => cleanPhoneText(user.phone ?? '') === phone || undefined,
            isLostOrRefused,
          ),
        );
        if (!(await runRequest('isSubmitting', request, '绑定手机号失败'))) return;
        emitCrossPlatformEvent('login:bindPhone', {});
        finish();
      },
    };
  });
  // Created after the store it writes to. The actions above may name it because they run later.
  const countdown = createCountdown((otpCountdown) => store.setState({ otpCountdown }));
  return store;
}
