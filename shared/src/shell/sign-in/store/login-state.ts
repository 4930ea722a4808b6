import type { PhoneNavigator } from '@/routing/phone-navigator';

export type LoginMethod = 'phone' | 'email';
export interface LoginForm {
  email: string;
  /** The national number, without its country prefix. */
  phone: string;
  otpCode: string;
  invitation_code: string;
}
export const COUNTRY_CODE = '+86';
export const EMPTY_FORM: LoginForm = { email: '', phone: '', otpCode: '', invitation_code: '' };

/** Typed values, progress and steps of signing in. */
export interface LoginState {
  desktopLoginStep: 'emailPhone' | 'otp';
  /** Also clears the fields of the next view. */
  setDesktopLoginStep(step: LoginState['desktopLoginStep']): void;
  loginMethod: LoginMethod;
  setLoginMethod(method: LoginMethod): void;
  countryCode: string;
  loginForm: LoginForm;
  setLoginForm(change: Partial<LoginForm>): void;
  agreedToTerms: boolean;
  setAgreedToTerms(agreed: boolean): void;

  /** Seconds until another code can be requested. */
  otpCountdown: number;
  isSendingOtp: boolean;
  isLoggingIn: boolean;
  setIsLoggingIn(on: boolean): void;
  isWechatAuthLoading: boolean;
  setIsWechatAuthLoading(on: boolean): void;
  showError: boolean;
  errorMessage: string;
  /** Where the error appears: under the input, or below the other sign-in methods. */
  errorPlace: 'field' | 'otherMethods';
  /** Shows an error, or clears it if called without a text. */
  setError(text?: string, place?: LoginState['errorPlace']): void;

  /**
   * Sends a code to the typed address if necessary and opens the page for it. Returns the error text, or undefined if the user
   * can enter the code.
   */
  handleMobileNextStep(
    navigator?: PhoneNavigator,
    options?: { skipNavigation?: boolean },
  ): Promise<string | undefined>;
  handleSendOtp(): Promise<void>;
  /** Signs in with the code, or with the password of an account that has one. */
  handleLogin(code?: string, navigator?: PhoneNavigator): Promise<void>;
  /** Signs in with a code from WeChat. Returns whether it succeeded. */
  exchangeWechatCodeAndLogin(
    code: string,
    navigator?: PhoneNavigator,
    kind?: 'web' | 'native',
  ): Promise<boolean>;
  /** Signs in with the tokens that another identity provider has added to the address. */
  handleOAuthResult(accessToken: string, refreshToken: string, expiresAt?: string | null): Promise<void>;

  /** The progress of the greeting's typing animation. */
  greeting: { phrase: number; length: number; deleting: boolean };
}
