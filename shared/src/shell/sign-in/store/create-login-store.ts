/*
 * Holds the state of the sign-in form and hands the steps of signing in to a module imported on
 * demand. That module receives the store, the auth store, the countdown and hasLeft, so it can
 * write results back and tell whether the provider is gone. start() belongs to the provider's
 * mount: it watches for a sign-out and returns the cleanup.
 */
import { createStore, type StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { onFirstUse } from '@/platform/on-first-use';
import { createCountdown } from '@/platform/time/countdown';
import { COUNTRY_CODE, EMPTY_FORM, type LoginState } from './login-state';

interface LoginStore extends StoreApi<LoginState> {
  /** Called when the provider mounts; returns its cleanup function. */
  start(): () => void;
}

export function createLoginStore(auth: StoreApi<AuthContextValue>): LoginStore {
  let hasLeft = false;
  // Names store and countdown before they exist, which works because the callback runs when a step
  // is first called, after both are created. hasLeft is passed as a function so that the steps
  // read its current value.
  const steps = onFirstUse(async () =>
    (await import('./sign-in-steps')).createSignInSteps({ store, auth, countdown, hasLeft: () => hasLeft }),
  );
  const store: StoreApi<LoginState> = createStore((set) => ({
    desktopLoginStep: 'emailPhone',
    // Going to the code step keeps the address and drops an old code; going to another step
    // empties the whole form.
    setDesktopLoginStep: (desktopLoginStep) =>
      set(({ loginForm }) => ({
        desktopLoginStep,
        ...(desktopLoginStep === 'otp'
          ? { loginForm: { ...loginForm, otpCode: '' } }
          : { loginForm: EMPTY_FORM, isSendingOtp: false }),
      })),
    loginMethod: 'phone',
    setLoginMethod: (loginMethod) => set({ loginMethod }),
    countryCode: COUNTRY_CODE,
    loginForm: EMPTY_FORM,
    setLoginForm: (change) => set(({ loginForm }) => ({ loginForm: { ...loginForm, ...change } })),
    agreedToTerms: false,
    setAgreedToTerms: (agreedToTerms) => set({ agreedToTerms }),
    otpCountdown: 0,
    isSendingOtp: false,
    isLoggingIn: false,
    setIsLoggingIn: (isLoggingIn) => set({ isLoggingIn }),
    isWechatAuthLoading: false,
    setIsWechatAuthLoading: (isWechatAuthLoading) => set({ isWechatAuthLoading }),
    showError: false,
    errorMessage: '',
    errorPlace: 'field',
    // Without arguments it clears the error, as an empty message also sets showError to false.
    setError: (errorMessage = '', errorPlace = 'field') =>
      set({ showError: errorMessage !== '', errorMessage, errorPlace }),
    greeting: { phrase: 0, length: 0, deleting: false },

    handleMobileNextStep: async (...step) => (await steps()).handleMobileNextStep(...step),
    handleSendOtp: async () => (await steps()).handleSendOtp(),
    handleLogin: async (...step) => (await steps()).handleLogin(...step),
    exchangeWechatCodeAndLogin: async (...step) => (await steps()).exchangeWechatCodeAndLogin(...step),
    handleOAuthResult: async (...step) => (await steps()).handleOAuthResult(...step),
  }));
  const countdown = createCountdown((otpCountdown) => store.setState({ otpCountdown }));
  return {
    ...store,
    start() {
      // Reset because the same store can be started again after its cleanup.
      hasLeft = false;
      // After a sign-in in another window the form still has the user's number, which the next one must not see.
      const unsubscribe = auth.subscribe(({ authData }, before) => {
        // Reacts to the change from signed in to signed out, not to the signed-out state itself;
        // otherwise other auth changes would empty the form while someone is typing.
        if (!authData && before.authData) store.getState().setDesktopLoginStep('emailPhone');
      });
      return () => {
        hasLeft = true;
        unsubscribe();
        countdown.stop();
      };
    },
  };
}
