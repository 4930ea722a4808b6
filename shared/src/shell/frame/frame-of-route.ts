import { firstPathSegment, withoutQuery } from '@/routing/web-path';

/** Beside these the sidebar stands; the paths are compared whole, so pages below them fill the window. */
const SIDEBAR_PATHS: readonly string[] = [
  '/file',
  '/email',
  '/customer',
  '/team',
  '/team/points',
  '/agent',
  '/outreach',
  '/outreach/new',
  '/outreach/detail',
  '/bgcheck',
  '/ops',
  '/dashboard',
  '/inbox',
];

export const usesSidebarFrame = (path: string): boolean =>
  firstPathSegment(path) === 'chat' || SIDEBAR_PATHS.includes(path) || path.startsWith('/knowledge-base');

export type PhoneTab = 'chat' | 'profile' | 'file' | 'email' | 'customer' | 'team' | 'agent';
const PHONE_TABS: Readonly<Record<string, PhoneTab>> = {
  chat: 'chat',
  'customer-chat-card': 'chat',
  'user-menu': 'profile',
  'mobile-user-menu': 'profile',
  file: 'file',
  email: 'email',
  customer: 'customer',
  team: 'team',
  agent: 'agent',
};
export const phoneTabOfRoute = (path: string): PhoneTab | null => PHONE_TABS[firstPathSegment(path)] ?? null;

/** Whether a phone-wide page may show a detail in place of its list: below a chat or a file. */
export const isMobileDetailRoute = (path: string, chatPath: string, filePath: string): boolean =>
  [chatPath, filePath].some((base) => withoutQuery(path) === base || path.startsWith(`${base}/`));
