import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { routeOf, type PhoneTab } from '@/routing/router';
import { firstPathSegment, withoutQuery } from '@/routing/web-path';

/** These have an address but no screen yet. */
const SIDEBAR_WITHOUT_SCREEN: readonly string[] = [ROUTES.OPS, ROUTES.DASHBOARD];
const TABS_WITHOUT_SCREEN: Readonly<Record<string, PhoneTab>> = {
  'customer-chat-card': 'chat',
  'user-menu': 'profile',
};
const TABS: readonly string[] = ['chat', 'email', 'customer', 'team', 'agent'] satisfies PhoneTab[];
const isTab = (section: string | undefined): section is PhoneTab => !!section && TABS.includes(section);

export const usesSidebarFrame = (path: string): boolean =>
  routeOf(path)?.frame === 'sidebar' || SIDEBAR_WITHOUT_SCREEN.includes(path);

export function phoneTabOfRoute(path: string): PhoneTab | null {
  const { phoneTab, section } = routeOf(path) ?? {};
  return phoneTab ?? (isTab(section) ? section : (TABS_WITHOUT_SCREEN[firstPathSegment(path)] ?? null));
}

/** Whether a phone-wide page may show a detail in place of its list: below a chat or a file. */
export const isMobileDetailRoute = (path: string, chatPath: string, filePath: string): boolean =>
  [chatPath, filePath].some((base) => withoutQuery(path) === base || path.startsWith(`${base}/`));
