import { WechatMark } from '@/design/icons-product';
import { GeneralPressable } from '@/design/controls/pressable';
import { classes } from '@/design/controls/style';
import { getLocalImageSource } from '@/platform/local-image';
import { useLoginContext } from '../login-store';
import { useSignInSteps } from '../views/useSignInSteps';
import { CodeView } from '../views/CodeView';
import { EntryView } from '../views/EntryView';
import { BorderedButton } from '../views/BorderedButton';
import { OtherMethodsError } from '../views/OtherMethodsError';
import styles from './modal.module.css';

const METHODS = [
  ['phone', '手机号登录'],
  ['email', '邮箱登录'],
] as const;

/** The content of the sign-in dialog: the methods, then the field for the code. */
export function DesktopLoginCard() {
  const step = useLoginContext((state) => state.desktopLoginStep);
  const { next, back, withWechat, TermsAgreementModalElement } = useSignInSteps();
  return (
    <div className={styles.card}>
      {step === 'otp' ? (
        <CodeView onBack={back} />
      ) : (
        <>
          <header className={styles.heading}>
            <img src={getLocalImageSource('vostrel/vostrel_220_2x.png').uri} alt="" width={56} height={56} />
            <h2>欢迎来到澜策AI</h2>
            <p>登录或注册以继续使用</p>
          </header>
          <Methods />
          <EntryView buttonText="继续" onNext={next} />
          {withWechat ? (
            <>
              <div className={styles.or}>或</div>
              <BorderedButton className={styles.wechat} onPress={withWechat}>
                <WechatMark size={22} />
                微信登录
              </BorderedButton>
            </>
          ) : null}
          <OtherMethodsError />
          <Hint />
        </>
      )}
      {TermsAgreementModalElement}
    </div>
  );
}

function Methods() {
  const { loginMethod, setLoginMethod, setError, isSendingOtp } = useLoginContext();
  return (
    <div className={styles.methods} role="tablist">
      {METHODS.map(([method, title]) => (
        <GeneralPressable
          key={method}
          className={classes(styles.method, method === loginMethod && styles.current)}
          accessibilityRole="tab"
          webDomProps={{ 'aria-selected': method === loginMethod }}
          hoverEnabled={false}
          disabled={isSendingOtp}
          disabledOpecity={1}
          onPress={() => {
            setLoginMethod(method);
            setError();
          }}
        >
          {title}
        </GeneralPressable>
      ))}
    </div>
  );
}

const Hint = () => (
  <p className={styles.hint}>
    {useLoginContext((state) => state.loginMethod) === 'phone'
      ? '未注册的手机号将自动为您注册账号'
      : '未注册的邮箱将自动为您注册账号'}
  </p>
);
