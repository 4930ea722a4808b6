import { X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { GeneralModal } from '@/design/controls/modal';
import { GeneralPressable } from '@/design/controls/pressable';
import { useScreenFlag } from '@/design/theme';
import { declineLogin } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import { useLoginContext } from '../login-store';
import { continueAfterSignIn } from '../store/finish-sign-in';
import { DesktopLoginCard } from './DesktopLoginCard';
import styles from './modal.module.css';

/** Continues when the user signs in in another window of the browser while this dialog is open. */
function useSignInElsewhere(): void {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isBusyHere = useLoginContext((state) => state.isLoggingIn || state.isWechatAuthLoading);
  const [wasSignedIn] = useState(isSignedIn);
  const [route] = useState(navigation.getCurrentRoute);
  const isDone = isSignedIn && !wasSignedIn && !isBusyHere;
  useEffect(() => {
    if (!isDone) return;
    let hasLeft = false;
    void continueAfterSignIn(() => hasLeft, route);
    return () => {
      hasLeft = true;
    };
  }, [isDone, route]);
}

/** The sign-in dialog itself, loaded on demand. */
export function LoginDialog() {
  const isPhone = useScreenFlag((screen) => screen.isMobileWeb);
  useSignInElsewhere();
  return (
    <GeneralModal
      visible
      onClose={declineLogin}
      showButton={false}
      glass={!isPhone}
      borderRadius={20}
      contentPadding={0}
      width={480}
      maxWidth={520}
      fromBottom={isPhone}
      // The dialog also opens automatically.
      suppressInitialBackdropPressMs={500}
      accessibilityLabel="登录"
      formContent={
        <>
          <DesktopLoginCard />
          <GeneralPressable className={styles.close} accessibilityLabel="关闭" onPress={declineLogin}>
            <X size={16} aria-hidden />
          </GeneralPressable>
        </>
      }
    />
  );
}
