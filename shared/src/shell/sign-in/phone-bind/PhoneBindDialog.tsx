/*
 * Shows the phone-binding dialog and owns the store behind it. The store's step selects the panel,
 * and the panels reach the store through the context, so the dialog passes them nothing but
 * onExit. When the store reports a bound number, onClose is called; when it reports an ended
 * session, the login form is prepared and the login gate opened.
 */
import { useEffect, useState } from 'react';
import { useAuthStore } from '@/core/auth';
import { GeneralModal } from '@/design/controls/modal';
import { showGlobalToast } from '@/design/theme';
import { openLoginGate } from '@/routing/login-gate';
import { useLoginStore } from '../login-store';
import type { PhoneBindUpgradeModalProps } from '../PhoneBindUpgradeModal';
import { BindExistingPanel } from './BindExistingPanel';
import { BindNewPanel } from './BindNewPanel';
import { IntroPanel } from './IntroPanel';
import { PhoneBindContext } from './phone-bind-context';
import { createPhoneBindStore } from './phone-bind-store';
import { useStore } from 'zustand';
import styles from './phone-bind.module.css';

const PANELS = { intro: IntroPanel, bindExisting: BindExistingPanel, bindNew: BindNewPanel };
const ignore = () => {};

/** Closes only once a number is bound, or by signing out. */
export function PhoneBindDialog({ onClose, onExit, animationType, variant }: PhoneBindUpgradeModalProps) {
  const auth = useAuthStore();
  const login = useLoginStore();
  // The initializer gives the dialog one store for its whole life. It keeps the onClose of the
  // first render, not a later one.
  const [store] = useState(() =>
    createPhoneBindStore(auth, {
      onBound: onClose,
      // Runs after the sign-out, which empties the login form, so the number filled in here
      // survives.
      onSessionEnded(phone) {
        const { setLoginMethod, setLoginForm } = login.getState();
        setLoginMethod('phone');
        setLoginForm({ phone });
        openLoginGate();
        showGlobalToast('账号可能已经合并，请用该手机号登录', 'warning');
      },
    }),
  );
  const Panel = PANELS[useStore(store, (state) => state.step)];
  // Unmounting cancels a pending lookup and stops the countdown, which would otherwise go on
  // writing to the store.
  useEffect(() => () => store.getState().resetToIntro(), [store]);
  return (
    <PhoneBindContext.Provider store={store}>
      <GeneralModal
        visible
        closable={false}
        onClose={ignore}
        showButton={false}
        contentPadding={0}
        width={480}
        maxWidth="92%"
        borderRadius={16}
        fromBottom={variant === 'bottomSheet'}
        animationType={animationType ?? 'fade'}
        accessibilityLabel="手机号绑定"
        formContent={
          <div className={styles.panel} data-sheet={variant === 'bottomSheet' || undefined}>
            <Panel onExit={onExit} />
          </div>
        }
      />
    </PhoneBindContext.Provider>
  );
}
