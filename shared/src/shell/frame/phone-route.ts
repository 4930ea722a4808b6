import { routeOf, type PhoneTab, type SectionId } from '@/routing/router';
import { firstPathSegment, withoutQuery } from '@/routing/web-path';

/** Routes without a screen yet. */
const TABS_WITHOUT_SCREEN: Readonly<Record<string, PhoneTab>> = {
  'customer-chat-card': 'chat',
  'user-menu': 'profile',
};
/** Files and the knowledge base share a tab. */
const TAB_OF_AREA: Readonly<Partial<Record<string, PhoneTab>>> = {
  chat: 'chat',
  email: 'email',
  customer: 'customer',
  team: 'team',
  agent: 'agent',
  file: 'file',
  knowledgeBase: 'file',
} satisfies Partial<Record<SectionId, PhoneTab>>;

export function phoneTabOfRoute(path: string): PhoneTab | null {
  const { phoneTab, section } = routeOf(path) ?? {};
  return phoneTab ?? TAB_OF_AREA[section ?? ''] ?? TABS_WITHOUT_SCREEN[firstPathSegment(path)] ?? null;
}

/** Whether a phone-wide page can show a detail in place of its list: only the pages of chats and files can. */
export const isMobileDetailRoute = (path: string, chatPath: string, filePath: string): boolean =>
  [chatPath, filePath].some((base) => withoutQuery(path) === base || path.startsWith(`${base}/`));
