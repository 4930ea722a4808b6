import { Suspense, useDeferredValue, useEffect, useRef, useState, type ReactNode } from 'react';
import { SkipLink } from '@/design/controls/skip-link';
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
  onNewReport?: () => void;
  showSecondaryNav?: boolean;
  children?: ReactNode;
}

/** Chooses the frame: list and detail on a phone-wide page, else the sidebar, or the page alone. */
export function CompactAppLayoutContent({ children, showSecondaryNav = true, ...actions }: AppLayoutProps) {
  // The page stays on show, and whoever writes in it goes on, while the code of a phone's frame is fetched.
  const isPhone = useDeferredValue(useIsPhone());
  const path = useCurrentRoutePath();
  const withSidebar = usesSidebarFrame(path);
  const main = useRef<HTMLElement>(null);
  // One chat after another is the same page.
  const screen = path.replace(/\/\d.*$/, '');
  const shown = useRef(screen);
  useEffect(() => {
    if (shown.current === screen) return;
    shown.current = screen;
    // Whoever chose an entry of the sidebar goes on in the page that it opened.
    if (document.activeElement?.matches('nav *')) main.current?.focus({ preventScroll: true });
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
        {/* In the same place of every frame: what is begun here outlives a phone that is turned. */}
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
  // From the first opening on it stays: it holds what was typed in it.
  const [isNeeded, setNeeded] = useState(false);
  if (isProfileModalOpen && !isNeeded) setNeeded(true);
  return isNeeded ? (
    <ProfileSettingsModal
      open={isProfileModalOpen}
      onOpenChange={(open) => {
        if (!open) closeProfileModal();
      }}
      initialTab={initialTab}
    />
  ) : null;
}
