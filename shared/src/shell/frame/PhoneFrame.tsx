import { BriefcaseBusiness, CircleX, IdCard } from 'lucide-react';
import { useEffect, useState } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { PointsBadge } from '@/credit/phone/PointsBadge';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { useBackHandler, useBackNavigation } from '@/design/overlay';
import { useScreenFlag } from '@/design/theme';
import { laterPart } from '@/platform/later-part';
import { useCurrentRoutePath } from '@/routing/navigation';
import { useHistoryState } from '@/routing/use-history-state';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import type { PhoneTab } from '@/routing/router';
import { countOverlayEntries } from '@/routing/web-path';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { PHONE_CHAT } from '@/navigation/slices/phone-state';
import { useEndPicking, useSharingContext } from '@/team/sharing/store';
import { MobileChatSessionHeaderActions } from '../slots';
import { isMobileDetailRoute, phoneTabOfRoute } from './phone-route';
import { LeftNavigation } from './LeftNavigation';
import { phoneDetailTitle, phoneStateBehind } from './phone-detail';
import styles from './phone-frame.module.css';

// A chat that is opened without a connection goes without them for a moment, instead of going itself.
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
  const isPhone = useScreenFlag((screen) => screen.isMobile);
  const view = useNavigationContext((state) => state.mobileNavState.currentView);
  return view !== 'list' && (isPhone || isMobileDetailRoute(path, ROUTES.CHAT, ROUTES.FILE));
}

/**
 * Whether the list has been shown since the user came here, or he has begun a chat: else the way back leads to where he
 * came from.
 */
function useListBehind(path: string, isList: boolean): boolean {
  const isHere = isMobileDetailRoute(path, ROUTES.CHAT, ROUTES.FILE);
  const [before, setBefore] = useState({ path: '', isHere: false, hasList: false });
  const hasBegun = before.path === ROUTES.CHAT && path !== before.path;
  const hadList = before.isHere ? before.hasList || hasBegun : countOverlayEntries() > 0;
  const hasList = isHere && (isList || hadList);
  if (before.path !== path || before.hasList !== hasList) setBefore({ path, isHere, hasList });
  return hasList;
}

/** What any screen wants to ask is asked in a chat: the page there shows one, not the list. */
function useChatForRequests(): void {
  const chat = ChatContext.useStoreApi();
  const shell = navigationContext.useStoreApi();
  useEffect(
    () =>
      chat.subscribe(({ composerIntentVersion: version }, before) => {
        if (version !== before.composerIntentVersion) shell.getState().setMobileNavState(PHONE_CHAT);
      }),
    [chat, shell],
  );
}

/** Whoever has left the client at the list of chats finds that list, also when the phone loads the page anew. */
function useKeptList(isChatList: boolean): void {
  const shell = navigationContext.useStoreApi();
  const note = useHistoryState<{ isChatList: true }>('phone');
  useEffect(() => {
    if (note.read()) shell.getState().setMobileNavState(phoneStateBehind('detail'));
  }, [note, shell]);
  useEffect(() => note.write(isChatList ? { isChatList } : undefined), [note, isChatList]);
}

/** A phone-wide page is a list with the tab bar under it, or one detail under a header of its own. */
export function PhoneTop() {
  const path = useCurrentRoutePath();
  const showsDetail = useShowsDetail();
  const hasList = useListBehind(path, !showsDetail);
  useKeptList(!showsDetail && phoneTabOfRoute(path) === 'chat');
  useBackNavigation();
  useChatForRequests();
  return (
    <>
      {showsDetail ? <DetailHeader tab={phoneTabOfRoute(path)} hasList={hasList} /> : null}
      {/* Where the sidebar is missing, the code of a friend who has invited the user is taken up here. */}
      <Invitation mayShow={false} />
    </>
  );
}

export function PhoneTabs(actions: { onNewChat?: () => void; onNewReport?: () => void }) {
  const path = useCurrentRoutePath();
  const pressTab = useNavigationContext((state) => state.handleMobileTabPress);
  const isPhone = useScreenFlag((screen) => screen.isMobile);
  const showBottomNav = useNavigationContext((state) => state.mobileNavState.showBottomNav);
  const creditModalOpen = useNavigationUIContext((state) => state.creditModalOpen);
  const showsDetail = useShowsDetail();
  const mayShow = !showsDetail && !creditModalOpen && !path.startsWith(ROUTES.CREDIT_MODAL);
  return mayShow && (!isPhone || showBottomNav) ? (
    <LeftNavigation currentRoute={path} onTabPress={pressTab} {...actions} />
  ) : null;
}

function DetailHeader({ tab, hasList }: { tab: PhoneTab | null; hasList: boolean }) {
  const shell = navigationContext.useStoreApi();
  const view = useNavigationContext((state) => state.mobileNavState.currentView);
  const chat = useNavigationContext((state) => state.selectedConversation);
  const file = useNavigationContext((state) => state.selectedFile);
  const isPicking = useIsPicking();
  const isOpenChat = tab === 'chat' && view === 'detail';
  const goBack = () => {
    const { refreshConversations, refreshFiles, setMobileNavState } = shell.getState();
    if (isOpenChat) void refreshConversations(false);
    if (tab === 'file' && view === 'detail') void refreshFiles();
    setMobileNavState(phoneStateBehind(view));
  };
  useBackHandler(hasList, goBack);
  useBackHandler(view === 'menu', goBack);
  if (isOpenChat && isPicking) return <PickingHeader />;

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

function useIsPicking(): boolean {
  const isForFavorite = useNavigationContext((state) => state.chatFavoriteMode);
  return useSharingContext((state) => state.chatSharingMode) || isForFavorite;
}

/** Counts the messages being picked, and ends it: the bar below them has no room for either. */
function PickingHeader() {
  const count = useNavigationContext((state) => state.selectedMessages.length);
  const end = useEndPicking();
  return (
    <GeneralMobileHeader
      title={`已选择${count}条消息`}
      backIcon={<CircleX size={24} strokeWidth={1.75} aria-hidden />}
      onBackPress={end}
      minHeight={56}
    />
  );
}
