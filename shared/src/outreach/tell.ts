import { showGlobalToast } from '@/design/theme';
import type { ToastType } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** How work ended that goes on while the user looks elsewhere: there the notice says what it is about, and leads to it. */
export function tellOfOutreach(text: string, type: ToastType): void {
  const route = navigation.getCurrentRoute();
  if (!route || route.startsWith(NAVIGATION_ROUTES.OUTREACH)) return showGlobalToast(text, type);
  showGlobalToast(`智能触达：${text}`, type, undefined, {
    label: '去看看',
    onPress: () => navigation.navigate(NAVIGATION_ROUTES.OUTREACH),
  });
}
