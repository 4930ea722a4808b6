/*
 * Provides the inputs and buttons of the phone-binding form. They read values, errors and busy
 * flags straight from the dialog's store and write typed text back through setPhone and
 * setOtpCode, while the caller passes in what a submit or press does. The countdown ties them
 * together: its start moves the focus to the code field, and while it runs the code button is
 * disabled and Enter in the phone field does nothing.
 */
import { useEffect, useRef } from 'react';
import { GeneralInput, type TextField } from '@/design/controls/input';
import { NextStepButton } from '@/design/controls/step-button';
import { cleanAccountText } from '../store/account-address';
import { usePhoneBindUpgrade } from './phone-bind-context';
import { BorderedButton } from '../views/BorderedButton';
import styles from './phone-bind.module.css';

const SHAPE = { borderRadius: 12, paddingVertical: 12 } as const;

export function PhoneField({ onSubmit }: { onSubmit: () => unknown }) {
  const { phone, setPhone, errorMessage, errorField, isSubmitting, isSendingOtp, otpCountdown } =
    usePhoneBindUpgrade();
  return (
    <GeneralInput
      {...SHAPE}
      type="phone"
      keyboardType="phone-pad"
      value={phone}
      onChangeText={(text) => setPhone(cleanAccountText('phone', text))}
      placeholder="请输入手机号"
      accessibilityLabel="手机号"
      required
      // oxlint-disable-next-line jsx-a11y/no-autofocus -- the panel was opened to type it
      autoFocus
      editable={!isSubmitting}
      showError={errorMessage !== '' && errorField === 'phone'}
      errorMessage={errorMessage}
      blurOnSubmit={false}
      onSubmitEditing={() => {
        // Enter obeys the same limits as the code button: no second code while one is being sent
        // or the countdown runs.
        if (!isSendingOtp && otpCountdown === 0) onSubmit();
      }}
    />
  );
}

export function CodeField({ onSubmit }: { onSubmit: () => void }) {
  const { otpCode, setOtpCode, errorMessage, errorField, isSubmitting, otpCountdown } = usePhoneBindUpgrade();
  const field = useRef<TextField>(null);
  // A boolean, so that the effect below runs when the countdown starts or ends, not at a tick from
  // 60 to 59, which would pull the focus back every second.
  const isSent = otpCountdown > 0;
  useEffect(() => {
    if (isSent) field.current?.focus();
  }, [isSent]);
  return (
    <GeneralInput
      {...SHAPE}
      ref={field}
      keyboardType="number-pad"
      value={otpCode}
      onChangeText={setOtpCode}
      placeholder="请输入验证码"
      accessibilityLabel="验证码"
      webDomProps={{ autoComplete: 'one-time-code' }}
      required
      autoError
      showError={errorMessage !== '' && errorField === 'otpCode'}
      errorMessage={errorMessage || '请输入验证码'}
      editable={!isSubmitting}
      blurOnSubmit={false}
      onSubmitEditing={onSubmit}
    />
  );
}

export function CodeButton({ onPress, disabled = false }: { onPress: () => unknown; disabled?: boolean }) {
  const { otpCountdown, isSendingOtp } = usePhoneBindUpgrade();
  return (
    <BorderedButton
      className={styles.codeButton}
      disabled={disabled || otpCountdown > 0 || isSendingOtp}
      onPress={onPress}
    >
      {otpCountdown > 0 ? `${otpCountdown}秒后重试` : '获取验证码'}
    </BorderedButton>
  );
}

export function SubmitButton({
  text,
  isReady,
  onPress,
}: {
  text: string;
  isReady: boolean;
  onPress: () => unknown;
}) {
  const { isSubmitting } = usePhoneBindUpgrade();
  // While submitting, the button shows its loading state instead of the disabled one, even if
  // isReady turns false meanwhile.
  return (
    <NextStepButton
      text={text}
      disabled={!isReady && !isSubmitting}
      loading={isSubmitting}
      loadingText={text}
      onPress={onPress}
      borderRadius={12}
      paddingVertical={14}
    />
  );
}
