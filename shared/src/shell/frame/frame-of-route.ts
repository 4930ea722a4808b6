import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { routeOf, type PhoneTab, type SectionId } from '@/routing/router';
import { firstPathSegment, withoutQuery } from '@/routing/web-path';

/** These have an address but no screen yet. */
const SIDEBAR_WITHOUT_SCREEN: readonly string[] = [ROUTES.OPS, ROUTES.DASHBOARD];
const TABS_WITHOUT_SCREEN: Readonly<Record<string, PhoneTab>> = {
  'customer-chat-card': 'chat',
  'user-menu': 'profile',
};
/** The company's files and what was made of them stand behind one tab. */
const TAB_OF_AREA: Readonly<Partial<Record<string, PhoneTab>>> = {
  chat: 'chat',
  email: 'email',
  customer: 'customer',
  team: 'team',
  agent: 'agent',
  file: 'file',
  knowledgeBase: 'file',
} satisfies Partial<Record<SectionId, PhoneTab>>;

export const usesSidebarFrame = (path: string): boolean =>
  routeOf(path)?.frame === 'sidebar' || SIDEBAR_WITHOUT_SCREEN.includes(path);

export function phoneTabOfRoute(path: string): PhoneTab | null {
  const { phoneTab, section } = routeOf(path) ?? {};
  return phoneTab ?? TAB_OF_AREA[section ?? ''] ?? TABS_WITHOUT_SCREEN[firstPathSegment(path)] ?? null;
}

/** Whether a phone-wide page may show a detail in place of its list: below a chat or a file. */
export const isMobileDetailRoute = (path: string, chatPath: string, filePath: string): boolean =>
  [chatPath, filePath].some((base) => withoutQuery(path) === base || path.startsWith(`${base}/`));
