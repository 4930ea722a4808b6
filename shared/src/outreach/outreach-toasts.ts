import { showGlobalToast } from '@/design/theme';
import type { ToastAction, ToastType } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

const PREFIX = '智能触达：';
const linkTo = (path: string): ToastAction => ({
  label: '去看看',
  onPress: () => navigation.navigate(path),
});

/** Shows a toast that names outreach and links to one of its screens. */
export const showOutreachLinkToast = (text: string, type: ToastType, path: string): void =>
  showGlobalToast(PREFIX + text, type, undefined, linkTo(path));

/** Shows the result of a background task. On other screens the toast names outreach and links to it. */
export function showOutreachToast(text: string, type: ToastType, action?: ToastAction): void {
  const route = navigation.getCurrentRoute();
  if (!route || route.startsWith(NAVIGATION_ROUTES.OUTREACH)) showGlobalToast(text, type, undefined, action);
  else showGlobalToast(PREFIX + text, type, undefined, action ?? linkTo(NAVIGATION_ROUTES.OUTREACH));
}
