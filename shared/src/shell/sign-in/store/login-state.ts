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

/** What was typed on the way in, how far it has come, and the steps of each way. */
export interface LoginState {
  desktopLoginStep: 'emailPhone' | 'otp';
  /** Empties what the next view asks for. */
  setDesktopLoginStep(step: LoginState['desktopLoginStep']): void;
  loginMethod: LoginMethod;
  setLoginMethod(method: LoginMethod): void;
  countryCode: string;
  loginForm: LoginForm;
  setLoginForm(change: Partial<LoginForm>): void;
  agreedToTerms: boolean;
  setAgreedToTerms(agreed: boolean): void;

  /** Seconds until another code may be asked for. */
  otpCountdown: number;
  isSendingOtp: boolean;
  isLoggingIn: boolean;
  setIsLoggingIn(on: boolean): void;
  isWechatAuthLoading: boolean;
  setIsWechatAuthLoading(on: boolean): void;
  showError: boolean;
  errorMessage: string;
  /** Under the field for number, address or code, or below the other ways in. */
  errorPlace: 'field' | 'otherWays';
  /** Shows the one error of the sign-in screens; without a text it goes away. */
  setError(text?: string, place?: LoginState['errorPlace']): void;

  /** Sends a code to the typed address; gives the error's text, or nothing when the code can be typed. */
  handleMobileNextStep(
    navigator?: PhoneNavigator,
    options?: { skipNavigation?: boolean },
  ): Promise<string | undefined>;
  handleSendOtp(): Promise<void>;
  /** Signs in with the code, or with the password of an account that has one. */
  handleLogin(code?: string, navigator?: PhoneNavigator): Promise<void>;
  /** Tells whether WeChat's code signed somebody in. */
  exchangeWechatCodeAndLogin(
    code: string,
    navigator?: PhoneNavigator,
    kind?: 'web' | 'native',
  ): Promise<boolean>;
  /** Signs in with the tokens that another identity provider put into the address. */
  handleOAuthResult(accessToken: string, refreshToken: string, expiresAt?: string | null): Promise<void>;

  /** Where the sign-in page's greeting stands; it goes on from there. */
  greeting: { phrase: number; length: number; deleting: boolean };
}
