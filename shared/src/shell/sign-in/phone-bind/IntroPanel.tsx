/*
 * Offers the two ways to bind a phone number. A button press calls openStep in the dialog's store,
 * which empties the form and changes the step; the dialog then renders another panel in place of
 * this one. Leaving goes through the exit button, with the callback received from the dialog.
 */
import { NextStepButton } from '@/design/controls/step-button';
import { ExitButton } from './ExitButton';
import { usePhoneBindUpgrade } from './phone-bind-context';
import styles from './phone-bind.module.css';

export function IntroPanel({ onExit }: { onExit: () => void }) {
  const openStep = usePhoneBindUpgrade((state) => state.openStep);
  return (
    <>
      <h2>手机号绑定</h2>
      <p>为保障您的账号安全与使用权益，请绑定手机号后继续使用App。</p>
      <p className={styles.hint}>若您已有旧账号，可将当前账号合并到旧账号继续使用。</p>
      <div className={styles.choices}>
        <NextStepButton
          text="已有账号，绑定旧账号"
          onPress={() => openStep('bindExisting')}
          borderRadius={12}
          paddingVertical={13}
          textSize={15}
        />
        <NextStepButton
          text="没有账号，使用新手机号注册"
          onPress={() => openStep('bindNew')}
          backgroundColor="var(--c-bg-1)"
          borderColor="var(--c-border-1)"
          textColor="var(--c-text-1)"
          borderRadius={12}
          paddingVertical={13}
          textSize={15}
        />
        <ExitButton onExit={onExit} />
      </div>
    </>
  );
}
