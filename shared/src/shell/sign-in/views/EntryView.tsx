import { useState } from 'react';
import { GeneralInput } from '@/design/controls/input';
import { NextStepButton } from '@/design/controls/step-button';
import { useLoginContext } from '../login-store';
import { cleanAccountText } from '../store/account-address';
import type { LoginMethod } from '../store/login-state';
import { AgreedToTerms } from '../terms/AgreedToTerms';
import styles from './views.module.css';

interface EntryViewProps {
  /** Called when the user submits the address. */
  onNext: () => void;
  buttonText?: string;
  /** The error texts for a field that was left empty. */
  emptyErrors?: { phone: string; email: string };
  withTerms?: boolean;
}

/** The first step of a sign-in: a field for phone number or e-mail address. */
export function EntryView({
  onNext,
  buttonText = '下一步',
  emptyErrors = { phone: '请输入正确的手机号', email: '请输入正确的邮箱' },
  withTerms = true,
}: EntryViewProps) {
  const { loginMethod, loginForm, isSendingOtp, errorMessage, errorPlace, setLoginForm, setError } =
    useLoginContext();
  const byPhone = loginMethod === 'phone';
  const showError = useLoginContext((state) => state.showError) && errorPlace === 'field';
  const [editedMethod, setEditedMethod] = useState<LoginMethod | null>(null);
  const filled = Boolean(loginForm.phone || loginForm.email);
  return (
    <div className={styles.entry}>
      <GeneralInput
        // A separate field for each method, so that it gets the focus.
        key={loginMethod}
        value={loginForm[loginMethod]}
        onChangeText={(text) => {
          setEditedMethod(loginMethod);
          setError();
          setLoginForm({ [loginMethod]: cleanAccountText(loginMethod, text) });
        }}
        type={byPhone ? 'phone' : 'normal'}
        keyboardType={byPhone ? 'phone-pad' : 'email-address'}
        placeholder={byPhone ? '请输入手机号' : '请输入邮箱地址'}
        accessibilityLabel={byPhone ? '手机号' : '邮箱地址'}
        webDomProps={{ autoComplete: byPhone ? 'tel-national' : 'email', spellCheck: false }}
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the one thing to be typed here
        autoFocus
        required
        // Shows no error for a field that the user has not touched.
        autoError={editedMethod === loginMethod}
        editable={!isSendingOtp}
        showError={showError}
        errorMessage={errorMessage || emptyErrors[loginMethod]}
        borderRadius={12}
        paddingVertical={12}
        blurOnSubmit={false}
        onSubmitEditing={() => {
          if (filled && !isSendingOtp) onNext();
        }}
      />
      {withTerms ? <AgreedToTerms /> : null}
      <NextStepButton
        text={buttonText}
        disabled={!filled}
        loading={isSendingOtp}
        onPress={onNext}
        borderRadius={12}
        paddingVertical={14}
      />
    </div>
  );
}
