import { useEffect, type ReactNode } from 'react';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { nativeServices } from '@/platform/native-services';
import { useStableFunctions } from '@/platform/stable';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import type { PhoneNavigator } from '@/routing/phone-navigator';
import styles from './phone-page.module.css';

/** What a phone app hands to its screens; a page in a browser moves by its address. */
export interface PhonePageProps {
  navigation?: PhoneNavigator;
}

interface FrameProps {
  title: string;
  /** Null where no way leads back. */
  goBack: (() => void) | null;
  children: ReactNode;
}

/** Whether the page before this one is "我的". What was opened over a page has entries of its own in the history. */
function isFromMenu(): boolean {
  if (!('navigation' in window)) return false;
  const before = window.navigation
    .entries()
    .slice(0, window.navigation.currentEntry?.index)
    .findLast(({ url }) => url !== window.location.href);
  return before?.url?.endsWith(NAVIGATION_ROUTES.MOBILE_USER_MENU) ?? false;
}

/** Out of a page behind "我的". The phone's own way back must not lead into it again. */
export const backToMenu =
  (phone: PhoneNavigator | undefined): (() => void) =>
  () => {
    if (phone) phone.goBack();
    else if (isFromMenu()) navigation.goBack();
    else navigation.navigate(NAVIGATION_ROUTES.MOBILE_USER_MENU);
  };

/** "我的", or a page behind it. */
export function PhonePage({ title, goBack, children }: FrameProps) {
  const steady = useStableFunctions({ goBack: goBack ?? undefined });
  useEffect(() => steady.goBack && nativeServices().onBackKey?.(steady.goBack), [steady]);
  return (
    <section className={styles.page} aria-label={title}>
      <GeneralMobileHeader
        title={title}
        minHeight={56}
        showBackButton={goBack !== null}
        onBackPress={() => goBack?.()}
      />
      <div className={styles.content}>{children}</div>
    </section>
  );
}
