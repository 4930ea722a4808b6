import { Bell, Info, Lock, Send, User, type LucideIcon } from 'lucide-react';
import { isPureWeb, isWebAndDesktop } from '@/platform/platform';

type SettingsTab =
  | 'profile'
  | 'security'
  | 'outreachAccounts'
  | 'notifications'
  | 'about'
  | 'storage'
  | 'settings';

export const TITLES: Readonly<Record<SettingsTab, string>> = {
  profile: '个人资料',
  security: '账号与安全',
  outreachAccounts: '触达账号配置',
  notifications: '通知设置',
  about: '关于澜策',
  storage: '存储空间管理',
  // An empty page without an entry.
  settings: '',
};

/** The tab of a name. Unknown names open the profile, but mark no entry. */
export const contentOf = (name: string): SettingsTab =>
  Object.hasOwn(TITLES, name) ? (name as SettingsTab) : 'profile';

/** The entries of the navigation. Other tabs open only by name, which nothing in this client does. */
export const entries = (): { tab: SettingsTab; Icon: LucideIcon }[] => [
  { tab: 'profile', Icon: User },
  { tab: 'security', Icon: Lock },
  { tab: 'outreachAccounts', Icon: Send },
  ...(isWebAndDesktop() ? [{ tab: 'notifications' as const, Icon: Bell }] : []),
  ...(!isPureWeb() ? [{ tab: 'about' as const, Icon: Info }] : []),
];
