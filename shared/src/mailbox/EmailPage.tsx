import { useEffect, useMemo, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { useBackHandler } from '@/design/overlay';
import { useIsPhone } from '@/design/theme/screen-info';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useOnReturn } from '@/platform/use-on-return';
import { EmailDetail } from './EmailDetail';
import { EmailList } from './EmailList';
import { EmailManagement } from './EmailManagement';
import styles from './mailbox.module.css';
import type { MailNavigator } from './navigator';
import { useEmailContext, useMailActions } from './use-mails';

/**
 * The list and the open mail, side by side or, on phones, one after the other. The management of mailboxes replaces
 * both.
 */
function EmailPageContent() {
  const { loadMailbox, refresh, progress } = useMailActions();
  const isGuest = useAuthContext(({ authData, loading }) => !authData && !loading);
  // Runs again after a guest has signed in, as nothing could be loaded before.
  useEffect(() => void loadMailbox(), [loadMailbox, isGuest]);
  // Retries after the user has signed in again, as requests fail without a session.
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  useEffect(() => {
    if (isSignedIn && progress.getState().failed) void loadMailbox();
  }, [loadMailbox, isSignedIn, progress]);
  // New mails may have arrived meanwhile.
  useOnReturn(() => refresh({ isManual: false }));
  const [isManaging, setManaging] = useState(false);
  const navigator = useMemo<MailNavigator>(
    () => ({
      open: (screen) => setManaging(screen === 'EmailManagement'),
      back: () => setManaging(false),
    }),
    [],
  );
  const isPhone = useIsPhone();
  const view = useNavigationContext((state) => state.mobileNavState.currentView);
  const hasOpenMail = useEmailContext((state) => state.selectedEmailId !== null);
  const hasMailbox = useEmailContext((state) => state.emailAccounts.length > 0);
  const openMail = useEmailContext((state) => state.setSelectedEmailId);
  useBackHandler(hasOpenMail, () => openMail(null));
  useBackHandler(isManaging, navigator.back);
  return (
    <>
      <div className={styles.frame} hidden={isManaging}>
        <div className={styles.page} data-open={hasOpenMail || undefined}>
          <EmailList navigator={navigator} />
          {isPhone && (view === 'list' || !hasMailbox) && !hasOpenMail ? null : <EmailDetail />}
          {isPhone && view === 'menu' ? <EmailManagement /> : null}
        </div>
      </div>
      {isManaging ? <EmailManagement navigator={navigator} /> : null}
    </>
  );
}

export default function EmailPage() {
  return <EmailPageContent />;
}
