import { applyChange } from '@/platform/change';
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import type { NavigationContextValue, PhoneSlice } from '../navigation-state';
import type { CreateSlice } from '../slice';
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

interface Tab {
  route: string;
  refresh?: (state: NavigationContextValue) => unknown;
}
const TABS: Readonly<Partial<Record<string, Tab>>> = {
  chat: { route: ROUTES.CHAT, refresh: (state) => state.refreshConversations(false) },
  profile: { route: ROUTES.MOBILE_USER_MENU, refresh: (state) => state.refreshUserInfo() },
  file: { route: ROUTES.FILE, refresh: (state) => state.refreshFiles() },
  customer: { route: ROUTES.CUSTOMER },
  team: { route: ROUTES.TEAM },
  agent: { route: ROUTES.AGENT },
};

export const createPhoneStateSlice: CreateSlice<PhoneSlice> = ({ set, get }) => ({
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
