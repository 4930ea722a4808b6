import { applyChange } from '@/platform/change';
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import type { NavigationContextValue } from '../navigation-state';
import type { Slice } from '../slice';
import type { MobileNavState } from '../types';

/** The three navigation states of a phone-sized page. */
const PHONE_LIST: MobileNavState = {
  showBottomNav: true,
  showConversationDetail: false,
  showFileDetail: false,
  currentView: 'list',
};
export const PHONE_CHAT: MobileNavState = {
  showBottomNav: false,
  showConversationDetail: true,
  showFileDetail: false,
  currentView: 'detail',
};
export const PHONE_FILE: MobileNavState = {
  ...PHONE_CHAT,
  showConversationDetail: false,
  showFileDetail: true,
};

type Shell = Pick<NavigationContextValue, 'refreshConversations' | 'refreshFiles' | 'refreshUserInfo'>;
/** The route of each tab, and what it refreshes. */
const TABS: Readonly<Partial<Record<string, { route: string; refresh?: (shell: Shell) => unknown }>>> = {
  chat: { route: ROUTES.CHAT, refresh: (shell) => shell.refreshConversations(false) },
  profile: { route: ROUTES.MOBILE_USER_MENU, refresh: (shell) => shell.refreshUserInfo() },
  file: { route: ROUTES.FILE, refresh: (shell) => shell.refreshFiles() },
  customer: { route: ROUTES.CUSTOMER },
  team: { route: ROUTES.TEAM },
  agent: { route: ROUTES.AGENT },
};

type Keys =
  | 'mobileNavState'
  | 'setMobileNavState'
  | 'handleMobileConversationSelect'
  | 'handleMobileTabPress'
  | 'profileMenuItems'
  | 'selectedProfileItem'
  | 'onProfileItemSelect';

export const createPhoneStateSlice: Slice<Keys> = ({ set, get }) => ({
  mobileNavState: { ...PHONE_LIST, currentView: 'detail' },
  setMobileNavState: (change) =>
    set(({ mobileNavState }) => ({
      mobileNavState: { ...mobileNavState, ...applyChange(change, mobileNavState) },
    })),
  handleMobileConversationSelect(conversation) {
    get().onConversationSelect(conversation);
    set({ mobileNavState: PHONE_CHAT });
  },
  handleMobileTabPress(tab) {
    if (tab !== 'customer') emitCrossPlatformEvent('customer:cancelCompaniesRefresh', {});
    const target = TABS[tab];
    if (!target) return console.warn('Unknown tab:', tab);
    set({ mobileNavState: PHONE_LIST });
    navigation.navigate(target.route);
    target.refresh?.(get());
  },
  profileMenuItems: [],
  selectedProfileItem: null,
  onProfileItemSelect: (selectedProfileItem) => set({ selectedProfileItem }),
});
