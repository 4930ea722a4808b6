import { ArrowLeft } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { Spinner } from '@/design/controls/loading';
import { OTP_LENGTH, OtpInput, readOneTimeCode } from '@/design/controls/otp';
import { GeneralPressable } from '@/design/controls/pressable';
import { useLoginContext } from '../login-store';
import type { PhoneNavigator } from '@/routing/phone-navigator';
import { BorderedButton } from './BorderedButton';
import styles from './views.module.css';

interface CodeViewProps {
  /** Adds a button that returns to the address. */
  onBack?: () => void;
  navigation?: PhoneNavigator | undefined;
}

/** The input for the code. The last digit submits it. */
export function CodeView({ onBack, navigation }: CodeViewProps) {
  const state = useLoginContext();
  const { loginMethod, loginForm, isSendingOtp, isLoggingIn, otpCountdown, showError } = state;
  const byPhone = loginMethod === 'phone';
  const isBusy = isSendingOtp || isLoggingIn;

  const boxes = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // Selects a rejected code, so that the next digit replaces it.
    if (!isBusy && showError) boxes.current?.querySelector('input')?.select();
  }, [isBusy, showError]);

  const change = (text: string) => {
    const otpCode = readOneTimeCode(text);
    state.setLoginForm({ otpCode });
    if (otpCode.length === OTP_LENGTH) void state.handleLogin(otpCode, navigation);
    else if (showError) state.setError();
  };
  return (
    <div className={styles.code}>
      {onBack ? (
        <div className={styles.back}>
          <GeneralPressable
            className={styles.backButton}
            accessibilityLabel={`返回修改${byPhone ? '手机号' : '邮箱'}`}
            disabled={isLoggingIn}
            onPress={onBack}
          >
            <ArrowLeft size={18} aria-hidden />
          </GeneralPressable>
          <span aria-hidden>返回修改{byPhone ? '手机号' : '邮箱'}</span>
        </div>
      ) : null}
      <div className={styles.sentTo}>
        <span>验证码已发送至</span>
        <strong>{byPhone ? `${state.countryCode} ${loginForm.phone}` : loginForm.email}</strong>
      </div>
      <div ref={boxes}>
        <OtpInput value={loginForm.otpCode} onChangeText={change} disabled={isBusy} />
      </div>
      <BorderedButton
        className={styles.resend}
        disabled={isBusy || otpCountdown > 0}
        webDomProps={{ 'aria-busy': isBusy }}
        onPress={() => state.handleSendOtp()}
      >
        {isBusy ? (
          <>
            <Spinner size={16} />
            {isSendingOtp ? '发送中...' : '验证中...'}
          </>
        ) : otpCountdown > 0 ? (
          `重新发送 ${otpCountdown}s`
        ) : (
          '重新发送'
        )}
      </BorderedButton>
      <p className={styles.codeError} role="alert">
        {showError ? state.errorMessage : null}
      </p>
    </div>
  );
}
