import { showGlobalToast } from '@/design/theme';
import type { ToastAction, ToastType } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** For whoever looks at another screen: the notice says what it is about, and leads there. */
export const tellElsewhere = (
  text: string,
  type: ToastType,
  place: string = NAVIGATION_ROUTES.OUTREACH,
): void =>
  showGlobalToast(`智能触达：${text}`, type, undefined, {
    label: '去看看',
    onPress: () => navigation.navigate(place),
  });

/** How work of the workbench ended that goes on while the user looks elsewhere. */
export function tellOfOutreach(text: string, type: ToastType, action?: ToastAction): void {
  const route = navigation.getCurrentRoute();
  const isThere = !route || route.startsWith(NAVIGATION_ROUTES.OUTREACH);
  if (isThere || action) showGlobalToast(isThere ? text : `智能触达：${text}`, type, undefined, action);
  else tellElsewhere(text, type);
}
