import { createStore, type StoreApi } from 'zustand';
import {
  bindAccount,
  convertSessionToAuthData,
  sendBindOtp,
  wechatBindAccount,
  wechatBindLookup,
  wechatBindSendOtp,
  type AuthContextValue,
  type AuthData,
  type WechatBindAccount,
} from '@/core/auth';
import { getUserInfo, type ApiResult } from '@/core/http';
import { isResponseLost, resolveOutcome, readWithRetries } from '@/core/http/lost-response';
import { transferDrafts } from '@/core/storage/transfer-drafts';
import { OTP_LENGTH, readOneTimeCode } from '@/design/controls/otp';
import { cleanPhoneText } from '@/design/values/phone-text';
import { triggerUzoLogoutEvent } from '@/navigation/sign-out';
import type { UserInfo } from '@/navigation/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { latestRun } from '@/platform/latest-run';
import { validatePhone } from '../store/account-address';
import { COUNTRY_CODE } from '../store/login-state';
import { createCountdown, RESEND_SECONDS } from '@/platform/time/countdown';
import { failureText } from '../store/failure-text';

export const LOOKUP_DEBOUNCE_MS = 500;
const CODE_INCOMPLETE = '请输入6位验证码';
const PHONE_INVALID = '请输入有效的手机号码';

const EMPTY = {
  phone: '',
  otpCode: '',
  errorMessage: '',
  /** The field under which the error stands. */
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
  /** Every panel begins empty. */
  openStep(step: PhoneBindStep): void;
  resetToIntro(): void;
  setPhone(phone: string): void;
  setOtpCode(code: string): void;
  sendExistingOtp(): Promise<void>;
  submitExistingBind(): Promise<void>;
  sendNewOtp(): Promise<void>;
  submitNewBind(): Promise<void>;
}

/** What was begun in one account moves to the other as soon as that one signs in, before its stores look for it. */
function handOverAtSignIn(auth: StoreApi<AuthContextValue>, from: string, to: string): void {
  const stop = auth.subscribe(({ authData, isAuthenticated }) => {
    if (!isAuthenticated || authData?.userId !== to) return;
    stop();
    transferDrafts(from, to).catch(() => undefined);
  });
}

/** A merge ends the session of the account that is gone. */
async function isSessionOver({ userId, accessToken }: AuthData): Promise<boolean> {
  const { status } = await readWithRetries(() => getUserInfo(userId, accessToken));
  return status === 401 || status === 403 || status === 404;
}

interface PhoneBindEnds {
  onBound: () => void;
  /** The accounts may have been merged, but no session came with it. The user is signed out. */
  onSessionOver: (phone: string) => void;
}

/** Merges the account into an older one that has a phone number, or binds a number to it. */
export function createPhoneBindStore(
  auth: StoreApi<AuthContextValue>,
  { onBound, onSessionOver }: PhoneBindEnds,
) {
  const session = (): AuthData | null => {
    const { authData } = auth.getState();
    return authData?.accessToken ? authData : null;
  };
  let lookupTimer: ReturnType<typeof setTimeout> | undefined;
  /** What is under way for the number that is typed; another number or panel begins anew. */
  const next = { isSendingOtp: latestRun(), isSubmitting: latestRun() };
  const store = createStore<PhoneBindState>((set, get) => {
    const fail = (errorMessage: string, errorField: PhoneBindState['errorField'] = 'phone') =>
      set({ errorMessage, errorField });
    const number = () => COUNTRY_CODE + get().phone;

    /** Waits for one request while its flag is on; gives its result, or nothing once its failure is on screen. */
    async function ask<Data>(
      flag: keyof typeof next,
      request: Promise<ApiResult<Data>>,
      failed: string,
    ): Promise<{ data: Data } | null> {
      const isCurrent = next[flag]();
      set({ [flag]: true, errorMessage: '' });
      const result = await request;
      if (isCurrent()) set({ [flag]: false });
      // A number that is bound stays so; a code for another number says nothing here.
      else if (flag === 'isSendingOtp') return null;
      if (result.error === undefined) return result;
      if (isCurrent()) fail(failureText(result, failed), flag === 'isSubmitting' ? 'otpCode' : 'phone');
      return null;
    }

    const forgetCode = () => {
      next.isSendingOtp();
      countdown.stop();
      set({ isSendingOtp: false, otpCountdown: 0 });
    };
    async function sendCode(request: Promise<ApiResult>): Promise<void> {
      const sent = await ask('isSendingOtp', request, '发送验证码失败');
      if (sent) countdown.start(RESEND_SECONDS);
    }

    async function lookUp(phone: string): Promise<void> {
      const by = session();
      if (!by) return;
      set({ isLookingUp: true, errorMessage: '', lookupResult: null });
      const result = await wechatBindLookup({ phone: COUNTRY_CODE + phone }, by);
      // An answer about a number that is no longer typed would merge into somebody else's account.
      if (get().phone !== phone || get().step !== 'bindExisting') return;
      set({ isLookingUp: false, lookupResult: result.error === undefined ? result.data : null });
      if (result.error !== undefined) fail(failureText(result, '查询账号失败'));
    }

    const resetFormState = () => {
      clearTimeout(lookupTimer);
      forgetCode();
      next.isSubmitting();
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
        // The wait was for the number that had a slip in it.
        forgetCode();
        set({ phone, errorMessage: '' });
        if (get().step !== 'bindExisting') return;
        clearTimeout(lookupTimer);
        set({ lookupResult: null, isLookingUp: false });
        if (validatePhone(phone)) lookupTimer = setTimeout(() => void lookUp(phone), LOOKUP_DEBOUNCE_MS);
      },
      setOtpCode: (code) => set({ otpCode: readOneTimeCode(code), errorMessage: '' }),

      async sendExistingOtp() {
        const by = session();
        const user_id = get().lookupResult?.user_id;
        if (!by || !user_id) return fail('请先输入手机号并确认账号信息');
        await sendCode(wechatBindSendOtp({ user_id }, by));
      },
      async submitExistingBind() {
        const by = session();
        const { lookupResult, otpCode: otp, phone } = get();
        if (!by || !lookupResult?.user_id) return fail('请先完成账号查询');
        if (otp.length !== OTP_LENGTH) return fail(CODE_INCOMPLETE, 'otpCode');
        const { user_id } = lookupResult;
        let isOver = false;
        const request = wechatBindAccount({ user_id, otp }, by).then(async (answer) => {
          isOver = isResponseLost(answer) && (await isSessionOver(by));
          return answer;
        });
        const result = await ask('isSubmitting', request, '绑定失败');
        if (isOver && auth.getState().authData?.userId === by.userId) {
          handOverAtSignIn(auth, by.userId, user_id);
          triggerUzoLogoutEvent();
          await auth.getState().clearAuthData();
          return onSessionOver(phone);
        }
        // Whoever has signed out meanwhile stays signed out.
        if (!result || session()?.userId !== by.userId) return;
        const merged = convertSessionToAuthData(result.data);
        try {
          if (!merged) throw new Error('The answer holds no session');
          handOverAtSignIn(auth, by.userId, merged.userId);
          await auth.getState().setAuthData(merged);
        } catch (failure) {
          console.error('[phone-bind] The merged session is not in force:', failure);
          return fail('绑定失败', 'otpCode');
        }
        finish();
      },

      async sendNewOtp() {
        const by = session();
        if (!by) return;
        if (!validatePhone(get().phone)) return fail(PHONE_INVALID);
        await sendCode(sendBindOtp({ type: 'phone', phone: number() }, by));
      },
      async submitNewBind() {
        const by = session();
        const { phone, otpCode: otp } = get();
        if (!by) return;
        if (!validatePhone(phone)) return fail(PHONE_INVALID);
        if (otp.length !== OTP_LENGTH) return fail(CODE_INCOMPLETE, 'otpCode');
        const request = bindAccount({ type: 'phone', phone: number(), otp }, by).then((answer) =>
          resolveOutcome<unknown, UserInfo>(
            answer,
            () => getUserInfo(by.userId, by.accessToken),
            (user) => cleanPhoneText(user.phone ?? '') === phone || undefined,
          ),
        );
        if (!(await ask('isSubmitting', request, '绑定手机号失败'))) return;
        emitCrossPlatformEvent('login:bindPhone', {});
        finish();
      },
    };
  });
  const countdown = createCountdown((otpCountdown) => store.setState({ otpCountdown }));
  return store;
}
