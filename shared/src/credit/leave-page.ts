import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** Leaves a page that has no sidebar and no address bar. */
export const leavePage = (): void =>
  navigation.canGoBack()
    ? navigation.goBack()
    : navigation.navigate(NAVIGATION_ROUTES.CHAT, { replace: true });
