import { showGlobalToast } from '@/design/theme';
import type { ToastAction, ToastType } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** Shows a toast on other screens: it names outreach and links to `path`. */
export const showOutreachLinkToast = (
  text: string,
  type: ToastType,
  path: string = NAVIGATION_ROUTES.OUTREACH,
): void =>
  showGlobalToast(`智能触达：${text}`, type, undefined, {
    label: '去看看',
    onPress: () => navigation.navigate(path),
  });

/** Shows the result of a background task. On other screens the toast names outreach and links to it. */
export function showOutreachToast(text: string, type: ToastType, action?: ToastAction): void {
  const route = navigation.getCurrentRoute();
  const isThere = !route || route.startsWith(NAVIGATION_ROUTES.OUTREACH);
  if (isThere || action) showGlobalToast(isThere ? text : `智能触达：${text}`, type, undefined, action);
  else showOutreachLinkToast(text, type);
}
