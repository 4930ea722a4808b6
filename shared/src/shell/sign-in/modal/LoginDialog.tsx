import { X } from 'lucide-react';
import { GeneralModal } from '@/design/controls/modal';
import { GeneralPressable } from '@/design/controls/pressable';
import { useScreenFlag } from '@/design/theme';
import { useLoginGate } from '@/routing/login-gate';
import { DesktopLoginCard } from './DesktopLoginCard';
import styles from './modal.module.css';

/** The sign-in dialog itself; loaded when it is first needed. */
export default function LoginDialog() {
  const closeLogin = useLoginGate((state) => state.closeLogin);
  const isPhone = useScreenFlag((screen) => screen.isMobileWeb);
  return (
    <GeneralModal
      visible
      onClose={closeLogin}
      showButton={false}
      glass={!isPhone}
      borderRadius={20}
      contentPadding={0}
      width={480}
      maxWidth={520}
      fromBottom={isPhone}
      accessibilityLabel="登录"
      formContent={
        <>
          <DesktopLoginCard />
          <GeneralPressable className={styles.close} accessibilityLabel="关闭" onPress={closeLogin}>
            <X size={16} aria-hidden />
          </GeneralPressable>
        </>
      }
    />
  );
}
