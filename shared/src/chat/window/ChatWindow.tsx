import { Suspense, useCallback, useRef, useState, type CSSProperties } from 'react';
import { isBusyState } from '@/conversation/stream-state';
import { ChatInput } from '../composer/ChatInput';
import { useOnLayout } from '@/design/controls/layout-event';
import { ContentErrorBoundary } from '@/design/controls/loading';
import { SkipLink } from '@/design/controls/skip-link';
import { useCrossPlatformEvent } from '@/platform/events';
import { useNavigationContext } from '@/navigation/navigation-context';
import { laterPart } from '@/platform/later-part';
import { lazyPart } from '@/platform/lazy-part';
import { ChatContext } from '@/conversation/chat-context';
import { RESULT_EVENTS } from '@/conversation/events';
import { useStreamState } from '@/conversation/use-chat-messages';
import { GuestLoginBanner } from './banners/GuestLoginBanner';
import { ChatViewContext } from './chat-view';
import { EmptyChat } from './EmptyChat';
import type { MessageListHandle } from './list/ChatMessagesFlatList';
import { MessageArea } from './MessageArea';
import { deriveWindowFlags, CHAT_DESKTOP_HEADER_HEIGHT, isOwnChat } from './model/flags';
import { useChatMessageList } from './model/message-source';
import { useReserveGiftTurn } from './model/use-reserve-gift-turn';
import { useReplaceDeletedChat } from './model/use-replace-deleted-chat';
import { useMovable } from './model/movable';
import { useAnnounceTurnEnd } from './model/use-announce-turn-end';
import { useChatViewValue } from './model/use-chat-view-value';
import { useComposerIntents } from './model/use-composer-intents';
import { useSuspendDialogs } from './model/use-suspend-dialogs';
import { useOpenQuestion } from './model/use-open-question';
import { usePageDock } from './model/use-page-dock';
import { usePanelControls } from './model/use-panel-controls';
import { useResetSelection } from './model/use-reset-selection';
import { useWindowFacts } from './model/use-window-facts';
import type { Preview } from './previews/ChatPreviews';
import { isWebAddress } from './previews/is-web-address';
import { ChatOffers } from './slots';
import type { ChatWindowProps } from './window-props';
import styles from './window.module.css';

const ChatResultsPanel = laterPart(
  async () => (await import('../cards/panel/ChatResultsPanel')).ChatResultsPanel,
  { eventsToReplay: RESULT_EVENTS },
);
const ChatDesktopHeader = laterPart(
  async () => (await import('./header/ChatDesktopHeader')).ChatDesktopHeader,
);
const ChatKbSetupBanner = laterPart(
  async () => (await import('./banners/ChatKbSetupBanner')).ChatKbSetupBanner,
);
const SharingLinkModal = laterPart(
  async () => (await import('./selection/SharingLinkModal')).SharingLinkModal,
);
const ChatPreviews = laterPart(async () => (await import('./previews/ChatPreviews')).ChatPreviews);
const CasePreviewReuseFloatingBar = lazyPart(
  async () => (await import('./CasePreviewReuseFloatingBar')).CasePreviewReuseFloatingBar,
);
const MessageSelectionToolbar = laterPart(
  async () => (await import('./selection/MessageSelectionToolbar')).MessageSelectionToolbar,
);

/** Margin below the composer, in px. */
const DOCK_MARGIN = 16;
const SELECTION_BAR_HEIGHT = 64;
/** Distance of the promotions from the bottom of the window, in px: above the composer, if it is docked. */
const OFFERS_BOTTOM = 142;
const OFFERS_BOTTOM_IN_LANDING = 32;

/** One conversation with everything around it; used by all screens. Does not render while an answer streams. */
export function ChatWindow(props: ChatWindowProps) {
  const { isPhone } = props;
  const facts = useWindowFacts(props);
  const { mode, chat, chatId, isAuthed, isEmbedded } = facts;
  const isShared = mode === 'sharing';
  const isMainWindow = !isShared && !isEmbedded;
  const chatStore = ChatContext.useStoreApi();

  const creatingNewChat = useNavigationContext((state) => state.creatingNewChat);
  const source = useChatMessageList({ mode, isAuthed, chatId, creatingNewChat });
  const { feed, phase } = source;
  /** The messages are those of a live chat, not a favourite or a shared chat. */
  const isLive = source.update !== undefined;
  const openQuestion = useOpenQuestion(feed, isLive && isOwnChat(facts));
  const isGenerating = useStreamState(chatId, isBusyState) && isLive;

  useAnnounceTurnEnd(chatId, feed, isGenerating, openQuestion);
  useSuspendDialogs(chatId, isGenerating || creatingNewChat, phase === 'ready');
  // Embedded windows show a notice instead.
  useReplaceDeletedChat(source.isDeleted && isLive && !isEmbedded);

  const [panel, setPanelControls] = usePanelControls(chatId);
  const [preview, setPreview] = useState<Preview | null>(null);
  const [shareLink, setShareLink] = useState('');
  const [contentWidth, setContentWidth] = useState(0);
  const [composerHeight, setComposerHeight] = useState(0);
  const flags = deriveWindowFlags({
    ...facts,
    phase,
    isDeleted: source.isDeleted && isEmbedded,
    isPreviewOpen: preview !== null,
    isPanelOpen: panel.rightPanelOpen,
    contentWidth,
    hasOpenQuestion: openQuestion !== null,
    composerHeight,
  });
  const releaseGiftTurn = useReserveGiftTurn(flags.offersMemberGift);
  const column = useRef<HTMLElement>(null);
  useOnLayout(column, (event) => setContentWidth(Math.round(event.nativeEvent.layout.width)));

  const list = useRef<MessageListHandle>(null);
  const scrollToNewest = useCallback(() => list.current?.scrollToNewest(), []);
  useCrossPlatformEvent('chat:onboardingScrollToBottom', () => list.current?.scrollToNewest('smooth'));
  useCrossPlatformEvent('chat:agentSettingsOpen', (event) => {
    if (!isShared && event?.chatId === chatId) panel.handleToggleAgentSidebar();
  });
  const endSelection = useResetSelection(!isShared, source.key);
  const skipChatCardCloseUntilMsRef = useComposerIntents({
    isActive: !isShared,
    embeddedChatId: isEmbedded ? chatId : null,
    isComposerVisible: flags.showComposer,
    endSelection,
  });

  const view = useChatViewValue(props, { mode, chatId, source, flags, openQuestion, scrollToNewest });

  const emptyActions = isPhone ? 'above' : 'below';
  // Rendered once in `composer.parked`; `composer.place` is in the landing page or in the dock below the messages.
  const composer = useMovable(
    flags.showComposer ? (
      <ChatInput
        chatId={chatId}
        hasRunningJob={props.busy}
        isPhone={isPhone}
        composerInterrupt={openQuestion}
        quickActions={props.hideComposerQuickActions ? 'none' : flags.isLanding ? emptyActions : 'inChat'}
        disableWalkit={flags.disableWalkit}
        placeholder={props.composerPlaceholder}
      />
    ) : null,
    setComposerHeight,
  );

  const topInset = flags.showHeader && !isPhone ? CHAT_DESKTOP_HEADER_HEIGHT : 0;
  const dockHeight = flags.showSelectionToolbar ? SELECTION_BAR_HEIGHT : composerHeight + DOCK_MARGIN;
  const dock = { '--dock-height': `${dockHeight}px` } as CSSProperties;
  const isInLanding = flags.isLanding && !isPhone;
  const isDocked = !isInLanding && (flags.showComposer || flags.showSelectionToolbar);
  usePageDock(isMainWindow && isDocked ? dockHeight : 0);
  return (
    <ChatViewContext.Provider value={view}>
      <div className={styles.window}>
        {composer.parked}
        <section
          ref={column}
          className={styles.column}
          data-flat={isEmbedded || isPhone || undefined}
          data-headed={topInset > 0 || undefined}
        >
          {flags.showComposer && phase === 'ready' ? (
            <SkipLink text="跳到输入框" onSkip={() => chatStore.getState().setInputFocused(true)} />
          ) : null}
          <div className={styles.banners} data-over={isInLanding || undefined}>
            {flags.showGuestBanner ? <GuestLoginBanner topInset={topInset} /> : null}
            {flags.showKbBanner ? <ChatKbSetupBanner topInset={topInset} /> : null}
          </div>
          {topInset ? (
            <ChatDesktopHeader
              variant={!isShared ? 'normal' : facts.isCasePreview ? 'casePreview' : 'sharing'}
              conversation={chat}
              isAgentChat={facts.agentId !== null}
              isFavoriteView={facts.isFavoriteView}
              source={source}
              panel={panel}
            />
          ) : null}
          <div className={styles.body} style={dock}>
            <MessageArea source={source} flags={flags} isGenerating={isGenerating} list={list}>
              <EmptyChat
                facts={facts}
                flags={flags}
                agentText={props.agentEmptyStateText}
                composer={isInLanding && flags.showComposer ? composer.place : null}
                onOpenAgentSettings={panel.handleToggleAgentSidebar}
                onPreview={(next) => {
                  if (next.kind === 'link' && !isWebAddress(next.url)) return;
                  panel.closeRightPanel();
                  setPreview(next);
                }}
              />
            </MessageArea>
            {isInLanding || !flags.showComposer ? null : <div className={styles.dock}>{composer.place}</div>}
            {flags.showSelectionToolbar ? (
              <MessageSelectionToolbar
                chatId={chatId}
                feed={feed}
                isPhone={isPhone}
                isEmbedded={isEmbedded}
                onSharingLinkReady={setShareLink}
              />
            ) : null}
            {flags.caseBar ? (
              <Suspense>
                <CasePreviewReuseFloatingBar
                  isPhone={isPhone}
                  onReuse={props.onCasePreviewReuse}
                  chatId={isAuthed ? chatId : null}
                />
              </Suspense>
            ) : null}
          </div>
        </section>
        <ContentErrorBoundary fills resetKey={chatId} text="面板无法显示" className={styles.brokenPanel}>
          <ChatResultsPanel
            chatId={chatId}
            conversation={chat}
            mode={mode}
            source={source}
            disableChatCardSidebar={flags.isPanelDisabled}
            onBlockedSidebarAction={props.onBlockedSidebarAction}
            skipChatCardCloseUntilMsRef={skipChatCardCloseUntilMsRef}
            onOpenSharingProspects={props.onOpenSharingProspects}
            mobileOnOpenAgentConfig={props.mobileOnOpenAgentConfig}
            onControls={setPanelControls}
          />
        </ContentErrorBoundary>
        {isMainWindow ? (
          <ChatOffers
            contentWidth={contentWidth}
            promotions={flags.promotions}
            offersMemberGift={flags.offersMemberGift}
            onGiftTurnReserved={releaseGiftTurn}
            bottom={isInLanding ? OFFERS_BOTTOM_IN_LANDING : OFFERS_BOTTOM}
            composer={composer.host}
          />
        ) : null}
        <SharingLinkModal
          sharingLinkToCopy={shareLink}
          fromBottom={isPhone}
          onClose={() => setShareLink('')}
        />
        {preview && isMainWindow ? (
          <ChatPreviews
            preview={preview}
            isPhone={isPhone}
            ChatWindow={ChatWindow}
            onClose={() => setPreview(null)}
          />
        ) : null}
      </div>
    </ChatViewContext.Provider>
  );
}
