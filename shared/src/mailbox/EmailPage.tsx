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
import { useEmailContext, useMailFlow } from './use-mails';

/** The list beside the open mail, on phones above it; the mailboxes themselves are managed in their place. */
export function EmailPageContent() {
  const { begin, refresh, progress } = useMailFlow();
  const isGuest = useAuthContext(({ authData, loading }) => !authData && !loading);
  // Again once a guest has signed in over the page: nothing could be read until then.
  useEffect(() => void begin(), [begin, isGuest]);
  // What a lost session has kept back comes once the user has signed in again.
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  useEffect(() => {
    if (isSignedIn && progress.getState().failed) void begin();
  }, [begin, isSignedIn, progress]);
  // Customers answer overnight.
  useOnReturn(() => refresh({ isAsked: false }));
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
