/*
 * Keeps the phone-wide layout state and reacts to taps on the bottom tabs. A tap first cancels a
 * pending customer refresh where needed, then runs the handler of that tab, which navigates and
 * may reload the data behind the page. Selecting a conversation goes through the shared selection
 * and then switches to the chat layout.
 */
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { changed, type Slice } from '../slice';
import type { MobileNavState } from '../types';

/** The three states in which a phone-wide page can be. */
export const PHONE_LIST: MobileNavState = {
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
/**
 * Inherits the hidden bottom navigation and the detail view from PHONE_CHAT; only the two detail
 * flags swap.
 */
export const PHONE_FILE: MobileNavState = {
  ...PHONE_CHAT,
  showConversationDetail: false,
  showFileDetail: true,
};

const go = (route: string): void => navigation.navigate(route);

type Keys =
  | 'mobileNavState'
  | 'setMobileNavState'
  | 'handleMobileConversationSelect'
  | 'handleMobileTabPress'
  | 'profileMenuItems'
  | 'selectedProfileItem'
  | 'onProfileItemSelect';

export const createPhoneStateSlice: Slice<Keys> = ({ set, get }) => {
  // Used by the profile, file and customer tabs; the chat and agent handlers leave the layout
  // state alone.
  const showList = () => set({ mobileNavState: PHONE_LIST });
  const tabs: Record<string, () => void> = {
    chat() {
      go(ROUTES.CHAT);
      void get().refreshConversations(false);
    },
    profile() {
      showList();
      go(ROUTES.MOBILE_USER_MENU);
      void get().refreshUserInfo();
    },
    file() {
      showList();
      go(ROUTES.FILE);
      void get().refreshFiles();
    },
    customer() {
      showList();
      go(ROUTES.CUSTOMER);
    },
    agent: () => go(ROUTES.AGENT),
  };
  return {
    mobileNavState: { ...PHONE_LIST, currentView: 'detail' },
    // Merges the change into the current state, so a caller may pass a single field: {
    // showBottomNav: false } keeps the other three.
    setMobileNavState: (change) =>
      set(({ mobileNavState }) => ({
        mobileNavState: { ...mobileNavState, ...changed(change, mobileNavState) },
      })),
    handleMobileConversationSelect(conversation) {
      // Selection comes first, so that PHONE_CHAT replaces whatever layout it left behind.
      get().onConversationSelect(conversation);
      set({ mobileNavState: PHONE_CHAT });
    },
    handleMobileTabPress(tab) {
      // Sent for every tab except customer, even for an unknown one, and before the handler leaves
      // the page.
      if (tab !== 'customer') emitCrossPlatformEvent('customer:cancelCompaniesRefresh', {});
      const press = tabs[tab];
      if (press) press();
      else console.warn('Unknown tab:', tab);
    },
    profileMenuItems: [],
    selectedProfileItem: null,
    onProfileItemSelect: (selectedProfileItem) => set({ selectedProfileItem }),
  };
};
