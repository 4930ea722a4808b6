import { Suspense, useDeferredValue, useEffect, useRef, useState, type ReactNode } from 'react';
import { SkipLink } from '@/design/controls/skip-link';
import { offerFocus } from '@/design/overlay';
import { useIsPhone } from '@/design/theme';
import { lazyPart } from '@/platform/lazy-part';
import { LoadingArea } from '@/platform/loading-area';
import { useCurrentRoutePath } from '@/routing/navigation';
import { ProfileSettingsModal } from '../slots';
import { usesSidebarFrame } from './frame-of-route';
import { ProfileModalProvider, useProfileModal } from '@/navigation/profile-modal';
import { SidebarFrame } from './SidebarFrame';
import styles from './frame.module.css';

const PhoneTop = lazyPart(async () => (await import('./PhoneFrame')).PhoneTop);
const PhoneTabs = lazyPart(async () => (await import('./PhoneFrame')).PhoneTabs);

interface AppLayoutProps {
  onNewChat?: () => void;
  // Passed on, but read by no part of the frame.
  onNewReport?: () => void;
  showSecondaryNav?: boolean;
  children?: ReactNode;
}

/** Renders the frame around a page: phone header and tabs, the sidebar, or none. */
function CompactAppLayoutContent({ children, showSecondaryNav = true, ...actions }: AppLayoutProps) {
  // Keeps the current page usable while the code of the phone frame loads.
  const isPhone = useDeferredValue(useIsPhone());
  const path = useCurrentRoutePath();
  const withSidebar = usesSidebarFrame(path);
  const main = useRef<HTMLElement>(null);
  // All chats count as one screen.
  const screen = path.replace(/\/\d.*$/, '');
  const lastScreen = useRef(screen);
  useEffect(() => {
    if (lastScreen.current === screen) return;
    lastScreen.current = screen;
    // Moves the focus from the pressed entry or tab to the page that it opened.
    if (document.activeElement?.matches('nav *')) offerFocus(main.current);
  }, [screen]);
  return (
    <Suspense fallback={<LoadingArea />}>
      <div className={styles.frame} data-phone={isPhone || undefined}>
        {isPhone ? <PhoneTop /> : null}
        {withSidebar && !isPhone ? (
          <>
            <SkipLink text="跳到主要内容" onSkip={() => main.current?.focus({ preventScroll: true })} />
            <SidebarFrame {...actions} showSecondaryNav={showSecondaryNav} />
          </>
        ) : null}
        {/* At the same position in every frame, so that its state survives when a phone is rotated. */}
        <main ref={main} className={styles.content} tabIndex={-1} data-sw-ring="none">
          {children}
        </main>
        {isPhone ? <PhoneTabs {...actions} /> : null}
      </div>
      {isPhone || withSidebar ? <ProfileDialog /> : null}
    </Suspense>
  );
}

export const CompactAppLayout = (props: AppLayoutProps) => (
  <ProfileModalProvider>
    <CompactAppLayoutContent {...props} />
  </ProfileModalProvider>
);

function ProfileDialog() {
  const { isProfileModalOpen, initialTab, closeProfileModal } = useProfileModal();
  // Stays mounted after the first opening, to keep what the user typed.
  const [isMounted, setMounted] = useState(false);
  if (isProfileModalOpen && !isMounted) setMounted(true);
  return isMounted ? (
    <ProfileSettingsModal
      open={isProfileModalOpen}
      onOpenChange={(open) => {
        if (!open) closeProfileModal();
      }}
      initialTab={initialTab}
    />
  ) : null;
}
