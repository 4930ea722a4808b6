import { BriefcaseBusiness, CircleX, IdCard } from 'lucide-react';
import { useEffect, useState } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { PointsBadge } from '@/credit/phone/PointsBadge';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { useBackHandler, useBackNavigation } from '@/design/overlay';
import { laterPart } from '@/platform/later-part';
import { isNativeMobile } from '@/platform/platform';
import { useCurrentRoutePath } from '@/routing/navigation';
import { useHistoryState } from '@/routing/use-history-state';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import type { PhoneTab } from '@/routing/router';
import { countOverlayEntries } from '@/routing/web-path';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { PHONE_CHAT } from '@/navigation/slices/phone-state';
import { useEndSelection, useSharingContext } from '@/team/sharing/store';
import { MobileChatSessionHeaderActions } from '../slots';
import { isMobileDetailRoute, phoneTabOfRoute } from './phone-route';
import { LeftNavigation } from './LeftNavigation';
import { phoneDetailTitle, phoneStateAfterBack } from './phone-detail';
import { refreshAfterChat } from './refresh-after-chat';
import styles from './phone-frame.module.css';

// Loaded later, so that a chat opened offline appears without these actions instead of failing.
const HeaderActions = laterPart(
  async () => {
    await MobileChatSessionHeaderActions.preload();
    return MobileChatSessionHeaderActions;
  },
  { isVisibleAtStart: true },
);
const Invitation = laterPart(async () => (await import('../sidebar/dialogs/Invitation')).Invitation);

function useShowsDetail(): boolean {
  const path = useCurrentRoutePath();
  const view = useNavigationContext((state) => state.mobileNavState.currentView);
  return view !== 'list' && (isNativeMobile() || isMobileDetailRoute(path, ROUTES.CHAT, ROUTES.FILE));
}

/**
 * Whether back leads to the list: after the list was visible or the user started a chat. Otherwise back leads
 * to the page from which the user came.
 */
function useBackLeadsToList(path: string, isList: boolean): boolean {
  const isDetailRoute = isMobileDetailRoute(path, ROUTES.CHAT, ROUTES.FILE);
  const [previous, setPrevious] = useState({ path: '', isDetailRoute: false, hasList: false });
  const hasStartedChat = previous.path === ROUTES.CHAT && path !== previous.path;
  const hadList = previous.isDetailRoute ? previous.hasList || hasStartedChat : countOverlayEntries() > 0;
  const hasList = isDetailRoute && (isList || hadList);
  if (previous.path !== path || previous.hasList !== hasList) setPrevious({ path, isDetailRoute, hasList });
  return hasList;
}

/** Shows the chat instead of the list when a screen sends a request to it. */
function useOpenChatOnRequest(): void {
  const chat = ChatContext.useStoreApi();
  const navigationStore = navigationContext.useStoreApi();
  useEffect(
    () =>
      chat.subscribe(({ composerIntentVersion: version }, before) => {
        if (version !== before.composerIntentVersion)
          navigationStore.getState().setMobileNavState(PHONE_CHAT);
      }),
    [chat, navigationStore],
  );
}

/** Restores the list of chats after a reload if it was visible before. */
function useRestoredList(isChatList: boolean): void {
  const navigationStore = navigationContext.useStoreApi();
  const historyState = useHistoryState<{ isChatList: true }>('phone');
  useEffect(() => {
    if (historyState.read()) navigationStore.getState().setMobileNavState(phoneStateAfterBack('detail'));
  }, [historyState, navigationStore]);
  useEffect(() => historyState.write(isChatList ? { isChatList } : undefined), [historyState, isChatList]);
}

/** The top of a phone-wide page: a header for details, nothing for lists, which have the tab bar instead. */
export function PhoneTop() {
  const path = useCurrentRoutePath();
  const showsDetail = useShowsDetail();
  const backLeadsToList = useBackLeadsToList(path, !showsDetail);
  useRestoredList(!showsDetail && phoneTabOfRoute(path) === 'chat');
  useBackNavigation();
  useOpenChatOnRequest();
  return (
    <>
      {showsDetail ? <DetailHeader tab={phoneTabOfRoute(path)} backLeadsToList={backLeadsToList} /> : null}
      {/* Redeems an invitation code in the address, which the sidebar does on wide pages. */}
      <Invitation mayShow={false} />
    </>
  );
}

export function PhoneTabs(actions: { onNewChat?: () => void; onNewReport?: () => void }) {
  const path = useCurrentRoutePath();
  const pressTab = useNavigationContext((state) => state.handleMobileTabPress);
  const showBottomNav = useNavigationContext((state) => state.mobileNavState.showBottomNav);
  const creditModalOpen = useNavigationUIContext((state) => state.creditModalOpen);
  const showsDetail = useShowsDetail();
  const mayShow = !showsDetail && !creditModalOpen && !path.startsWith(ROUTES.CREDIT_MODAL);
  return mayShow && (!isNativeMobile() || showBottomNav) ? (
    <LeftNavigation currentRoute={path} onTabPress={pressTab} {...actions} />
  ) : null;
}

function DetailHeader({ tab, backLeadsToList }: { tab: PhoneTab | null; backLeadsToList: boolean }) {
  const navigationStore = navigationContext.useStoreApi();
  const view = useNavigationContext((state) => state.mobileNavState.currentView);
  const chat = useNavigationContext((state) => state.selectedConversation);
  const file = useNavigationContext((state) => state.selectedFile);
  const isSelecting = useIsSelecting();
  const isOpenChat = tab === 'chat' && view === 'detail';
  const goBack = () => {
    const { refreshFiles, setMobileNavState } = navigationStore.getState();
    if (isOpenChat) void refreshAfterChat(navigationStore);
    if (tab === 'file' && view === 'detail') void refreshFiles();
    setMobileNavState(phoneStateAfterBack(view));
  };
  useBackHandler(backLeadsToList, goBack);
  useBackHandler(view === 'menu', goBack);
  if (isOpenChat && isSelecting) return <SelectionHeader />;

  const { inquirer_company_name: company, inquirer_country: country } = chat ?? {};
  return (
    <GeneralMobileHeader
      title={phoneDetailTitle({ tab, view, chat, file })}
      titleNumberOfLines={isOpenChat ? 2 : 1}
      onBackPress={goBack}
      minHeight={56}
      leftActions={isOpenChat ? <PointsBadge isNarrow /> : null}
      rightActions={isOpenChat ? <HeaderActions variant="inline" /> : null}
      subtitle={
        isOpenChat && (company || country) ? (
          <div className={styles.labels}>
            {company ? (
              <span>
                <BriefcaseBusiness size={12} aria-hidden /> {company}
              </span>
            ) : null}
            {country ? (
              <span>
                <IdCard size={12} aria-hidden /> {country}
              </span>
            ) : null}
          </div>
        ) : null
      }
    />
  );
}

function useIsSelecting(): boolean {
  const isForFavorite = useNavigationContext((state) => state.chatFavoriteMode);
  return useSharingContext((state) => state.chatSharingMode) || isForFavorite;
}

/**
 * Shows the number of selected messages and a button that ends the selection; the bar below has no room for
 * them.
 */
function SelectionHeader() {
  const count = useNavigationContext((state) => state.selectedMessages.length);
  const end = useEndSelection();
  return (
    <GeneralMobileHeader
      title={`已选择${count}条消息`}
      backIcon={<CircleX size={24} strokeWidth={1.75} aria-hidden />}
      onBackPress={end}
      minHeight={56}
    />
  );
}
