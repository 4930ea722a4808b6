/*
 * Lets the user choose how to sign in. A press first passes requireAgreement; the callback then
 * opens the form for a phone number or e-mail address, or starts the WeChat sign-in. The chosen
 * method travels in the shared login store rather than in the route, so the store is set before
 * the navigation.
 */
import { Mail, Phone } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { isWechatLoginEnabled } from '@/core/auth';
import { GeneralPressable } from '@/design/controls/pressable';
import { classes } from '@/design/controls/style';
import { WechatMark } from '@/design/icons-product';
import { navigation } from '@/routing/navigation';
import { useLoginContext, useLoginStore } from '../login-store';
import { DownloadLink } from '../page/DownloadLink';
import { GreetingComponent } from '../page/GreetingComponent';
import { EMPTY_FORM, type LoginMethod } from '../store/login-state';
import type { PhoneNavigator } from '@/routing/phone-navigator';
import { AgreedToTerms } from '../terms/AgreedToTerms';
import { useRequireTermsAgreement } from '../terms/useRequireTermsAgreement';
import { OtherMethodsError } from '../views/OtherMethodsError';
import { proceedWechatWebLogin } from '../wechat/sign-in-with-wechat';
import styles from './phone.module.css';

/** The sign-in page's choice of methods in phone-wide windows. */
export function Login({ navigation: phoneNavigator }: { navigation?: PhoneNavigator }) {
  const login = useLoginStore();
  const isBusy = useLoginContext((state) => state.isWechatAuthLoading);
  const { requireAgreement, TermsAgreementModalElement } = useRequireTermsAgreement(phoneNavigator);
  // Passed as a function and kept in state, so it is evaluated at mount and the WeChat button does
  // not come or go while the page is shown.
  const [hasWechat] = useState(isWechatLoginEnabled);

  const openForm = (loginMethod: LoginMethod) => () =>
    requireAgreement(() => {
      // Starts with an empty form, so that no address or code from an earlier attempt shows up
      // under the new method.
      login.setState({ loginMethod, loginForm: EMPTY_FORM });
      phoneNavigator?.navigate('LoginForm');
      navigation.navigate('/login-form');
    });
  // Builds one method button. They share isBusy, so none can be pressed while a WeChat sign-in is
  // loading.
  const methodButton = (text: string, icon: ReactNode, onPress: () => void, isFirst = false) => (
    <GeneralPressable
      className={classes(styles.method, isFirst && styles.first)}
      disabled={isBusy}
      disabledOpecity={0.5}
      onPress={onPress}
    >
      {icon}
      {text}
    </GeneralPressable>
  );
  return (
    <div className={styles.choice}>
      <GreetingComponent />
      <div className={styles.methods}>
        {methodButton('手机号登录', <Phone size={18} color="#fff" aria-hidden />, openForm('phone'), true)}
        {methodButton('邮箱登录', <Mail size={18} aria-hidden />, openForm('email'))}
        {hasWechat
          ? methodButton('微信登录', <WechatMark size={20} />, () =>
              requireAgreement(() => proceedWechatWebLogin(login)),
            )
          : null}
        <OtherMethodsError />
      </div>
      <DownloadLink />
      <AgreedToTerms center />
      {TermsAgreementModalElement}
    </div>
  );
}
