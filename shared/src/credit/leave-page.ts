import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** Out of a page that has neither sidebar nor address bar around it. */
export const leavePage = (): void =>
  navigation.canGoBack()
    ? navigation.goBack()
    : navigation.navigate(NAVIGATION_ROUTES.CHAT, { replace: true });
