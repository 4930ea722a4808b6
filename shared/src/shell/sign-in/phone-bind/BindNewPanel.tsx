import { BackHeader } from './BackHeader';
import { ExitButton } from './ExitButton';
import { CodeButton, CodeField, PhoneField, SubmitButton } from './fields';
import { usePhoneBindUpgrade } from './phone-bind-context';
import styles from './phone-bind.module.css';

/** Binds a number that no account has yet. */
export function BindNewPanel({ onExit }: { onExit: () => void }) {
  const { phone, otpCode, isSubmitting, sendNewOtp, submitNewBind } = usePhoneBindUpgrade();
  const isReady = phone.length === 11 && otpCode.length === 6 && !isSubmitting;
  return (
    <>
      <BackHeader title="绑定手机号" />
      <p>请绑定手机号后继续使用App。</p>
      <div className={styles.row}>
        <PhoneField onSubmit={sendNewOtp} />
        <CodeButton onPress={sendNewOtp} />
      </div>
      <CodeField
        onSubmit={() => {
          if (isReady) void submitNewBind();
        }}
      />
      <SubmitButton text="提交绑定" isReady={isReady} onPress={submitNewBind} />
      <ExitButton onExit={onExit} />
    </>
  );
}
