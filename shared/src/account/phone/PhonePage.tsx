import { useEffect, type ReactNode } from 'react';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { nativeServices } from '@/platform/native-services';
import { useStableFunctions } from '@/platform/stable';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import type { PhoneNavigator } from '@/routing/phone-navigator';
import styles from './phone-page.module.css';

/** The phone app passes its navigator to its screens; pages in a browser navigate by address. */
export interface PhonePageProps {
  navigation?: PhoneNavigator;
}

interface FrameProps {
  title: string;
  /** Null hides the back button. */
  goBack: (() => void) | null;
  children: ReactNode;
}

/** Whether the previous page is "我的". Ignores history entries of dialogs opened over the current page. */
function isFromMenu(): boolean {
  if (!('navigation' in window)) return false;
  const previousEntry = window.navigation
    .entries()
    .slice(0, window.navigation.currentEntry?.index)
    .findLast(({ url }) => url !== window.location.href);
  return previousEntry?.url?.endsWith(NAVIGATION_ROUTES.MOBILE_USER_MENU) ?? false;
}

/** Opens "我的": by going back if the page was opened there. */
export const backToMenu =
  (phoneNavigator: PhoneNavigator | undefined): (() => void) =>
  () => {
    if (phoneNavigator) phoneNavigator.goBack();
    else if (isFromMenu()) navigation.goBack();
    else navigation.navigate(NAVIGATION_ROUTES.MOBILE_USER_MENU);
  };

/** The frame of "我的" and the pages behind it. */
export function PhonePage({ title, goBack, children }: FrameProps) {
  const stable = useStableFunctions({ goBack: goBack ?? undefined });
  useEffect(() => stable.goBack && nativeServices().onBackKey?.(stable.goBack), [stable]);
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
