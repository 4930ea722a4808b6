/*
 * Asks for the phone number or e-mail address, according to the method in the login store. Next
 * runs handleMobileNextStep once the terms are agreed to; back cleans up and returns to the choice
 * of methods.
 */
import { navigation } from '@/routing/navigation';
import { useLoginContext, useLoginStore } from '../login-store';
import type { PhoneNavigator } from '@/routing/phone-navigator';
import { useRequireTermsAgreement } from '../terms/useRequireTermsAgreement';
import { EntryView } from '../views/EntryView';
import { PhonePage } from './PhonePage';
import styles from './phone.module.css';

const EMPTY_ERRORS = { phone: '请输入有效的手机号', email: '请输入有效的邮箱地址' };

/** The form for phone number or e-mail address on phone-wide pages. */
export default function LoginForm({ navigation: phoneNavigator }: { navigation?: PhoneNavigator }) {
  const login = useLoginStore();
  const method = useLoginContext((state) => state.loginMethod);
  const { requireAgreement, TermsAgreementModalElement } = useRequireTermsAgreement(phoneNavigator);
  const goBack = () => {
    // Called without arguments, setError clears the message, which would otherwise stay in the
    // shared store for the next page.
    login.getState().setError();
    // Merged into the form: the e-mail address is dropped while a typed phone number stays.
    login.getState().setLoginForm({ email: '' });
    phoneNavigator?.goBack();
    // Replaces the history entry, so that the browser's back button does not return to the form.
    navigation.navigate('/login', { replace: true });
  };
  return (
    <PhonePage onBack={goBack}>
      <h1 className={styles.title}>{method === 'email' ? '邮箱登录' : '手机号登录'}</h1>
      <p className={styles.hint}>若邮箱或手机号未被注册，将会自动进行注册</p>
      <EntryView
        onNext={() => requireAgreement(() => login.getState().handleMobileNextStep(phoneNavigator))}
        emptyErrors={EMPTY_ERRORS}
        withTerms={false}
      />
      {TermsAgreementModalElement}
    </PhonePage>
  );
}
