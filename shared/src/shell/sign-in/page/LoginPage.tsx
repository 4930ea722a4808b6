import { Mail, Phone } from 'lucide-react';
import type { ReactNode } from 'react';
import { LoadingComponent } from '@/design/controls/loading';
import { ConfirmDialog } from '@/design/controls/modal';
import { GeneralPressable } from '@/design/controls/pressable';
import { classes } from '@/design/controls/style';
import { WechatMark } from '@/design/icons-product';
import { useIsPhone } from '@/design/theme';
import { isPureWeb } from '@/platform/platform';
import { useLoginContext } from '../login-store';
import { Login } from '../phone/Login';
import { CodeView } from '../views/CodeView';
import { EntryView } from '../views/EntryView';
import { OtherMethodsError } from '../views/OtherMethodsError';
import { useSignInSteps } from '../views/useSignInSteps';
import { useReceiveSession } from '../web-handoff/useReceiveSession';
import { DownloadLink } from './DownloadLink';
import { GreetingComponent } from './GreetingComponent';
import styles from './page.module.css';

const QUESTIONS = {
  signIn: {
    title: '登录此账号',
    description: '此链接将登录其中的账号。如果它不是您自己从澜策打开的，请取消。',
    cancelText: '取消',
    confirmText: '登录此账号',
  },
  switch: {
    title: '切换账号',
    description: '您已登录其他账号，是否切换到此链接中的账号？',
    cancelText: '保持当前账号',
    confirmText: '切换账号',
  },
};

/**
 * Receives a session passed in the address. If the user declines it or it fails, the page offers the usual methods. Without
 * such a session "/login" leads to the chat, where the sign-in dialog opens.
 */
export default function LoginPage() {
  const isPhone = useIsPhone();
  const { isBusy, question, answer } = useReceiveSession();
  if (isBusy)
    return (
      <div className={styles.page}>
        {question ? null : <LoadingComponent isModal={false} displayText="登录中..." />}
        <ConfirmDialog
          visible={question !== null}
          {...QUESTIONS[question ?? 'signIn']}
          onClose={() => answer(false)}
          onConfirm={() => answer(true)}
        />
      </div>
    );
  return isPhone ? <Login /> : <LoginCard />;
}

function LoginCard() {
  const step = useLoginContext((state) => state.desktopLoginStep);
  const { next, back, withWechat, TermsAgreementModalElement } = useSignInSteps();
  return (
    <div className={styles.page}>
      <div className={styles.card}>
        <div className={styles.welcome}>
          <GreetingComponent />
          {isPureWeb() ? <DownloadLink /> : null}
        </div>
        <div className={styles.form}>
          {step === 'otp' ? <CodeView onBack={back} /> : <Entry onNext={next} withWechat={withWechat} />}
        </div>
      </div>
      {TermsAgreementModalElement}
    </div>
  );
}

const methodButton = (name: string, icon: ReactNode, onPress: () => void, isCurrent = false) => (
  <GeneralPressable
    className={classes(styles.method, isCurrent && styles.current)}
    accessibilityLabel={name}
    webDomProps={{ title: name }}
    onPress={onPress}
  >
    {icon}
  </GeneralPressable>
);

function Entry({ onNext, withWechat }: { onNext: () => void; withWechat: (() => void) | undefined }) {
  const method = useLoginContext((state) => state.loginMethod);
  const setLoginMethod = useLoginContext((state) => state.setLoginMethod);
  return (
    <>
      <h1 className={styles.title}>{method === 'phone' ? '手机号登录' : '邮箱登录'}</h1>
      <EntryView onNext={onNext} />
      <div className={styles.methods}>
        {methodButton('手机号登录', <Phone size={20} />, () => setLoginMethod('phone'), method === 'phone')}
        {methodButton('邮箱登录', <Mail size={20} />, () => setLoginMethod('email'), method === 'email')}
        {withWechat ? methodButton('微信登录', <WechatMark size={24} />, withWechat) : null}
      </div>
      <OtherMethodsError />
    </>
  );
}
