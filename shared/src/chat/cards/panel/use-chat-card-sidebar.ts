import { useCallback, useEffect, useEffectEvent, useRef, useState, type RefObject } from 'react';
import { useStore, type StoreApi } from 'zustand';
import { useIsPhone } from '@/design/theme';
import type { ProspectCompany } from '@/prospects/data/company';
import { useCustomerStore } from '@/prospects/store/store';
import { navigationContext } from '@/navigation/navigation-context';
import { useSharingContext } from '@/team/sharing/store';
import { ChatContext, type ChatContextValue } from '@/conversation/chat-context';
import type { MessageId } from '@/conversation/types';
import type { SidePanelControls, SidePanelProps } from './props';
import type { FoundCard } from './find-card';
import type { PanelAction, PanelState } from './panel-state';
import { createPanelStore } from './panel-store';
import { mustFloat } from './panel-width';
import { recordChatCardOnConversation } from './record-card';
import { runWhenIdle } from '@/platform/run-when-idle';
import { useStableFunctions, useStableRecord } from '@/platform/stable';
import { prospectListTab, type ChatCardSidebarTab } from './tabs';
import { usePanelFocus, type PanelFocus } from '@/design/overlay';
import { useChatCard } from './use-chat-card';
import { useOpenTab } from './use-open-tab';
import { usePanelEvents } from './use-panel-events';
import { useReportNames } from './use-report-names';
import { useKeepOpenOnRotation } from './use-keep-open-on-rotation';

export interface ChatCardSidebar {
  state: PanelState;
  dispatch(action: PanelAction): void;
  open(tab: ChatCardSidebarTab): void;
  /** The screen only has room for a sheet. */
  onPhone: boolean;
  /** True if chat and panel fit side by side; otherwise the panel covers the composer. */
  hasRoom(): boolean;
  /** The companies of a shared chat; null in the user's own chats. */
  sharedChatCompanies: readonly ProspectCompany[] | null;
  panelFocus: PanelFocus;
  /** Marks the panel's place in the page, also while it is closed. */
  place: RefObject<HTMLElement | null>;
}

/** Manages the panel beside the open chat: its tabs, and when it opens and closes. */
export function useChatCardSidebar(props: SidePanelProps): ChatCardSidebar {
  const {
    chatId,
    conversation,
    mode,
    source,
    disableChatCardSidebar,
    skipChatCardCloseUntilMsRef,
    onControls,
  } = props;
  const isShared = mode === 'sharing';
  const [panelStore] = useState(() => createPanelStore(!isShared));
  const { store, dispatch, enter } = panelStore;
  const state = useStore(store);
  const onPhone = useIsPhone();
  const navigationStore = navigationContext.useStoreApi();
  const chatStore = ChatContext.useStoreApi();
  const place = useRef<HTMLElement>(null);
  const hasRoom = useCallback(
    () => !onPhone && !mustFloat(place.current?.parentElement?.offsetWidth ?? 0, window.innerWidth),
    [onPhone],
  );

  const { onUserOpen, consumeRotation } = useKeepOpenOnRotation(store, onPhone);
  useEffect(() => {
    if (disableChatCardSidebar) return dispatch({ type: 'disable' });
    // If this chat was just opened to fill in its composer, for example by a button in the panel, the open tabs stay.
    const keepTabs = Date.now() < skipChatCardCloseUntilMsRef.current;
    // A panel that was open before the phone was rotated stays open, even without room.
    const isRotated = consumeRotation(chatId);
    void enter(chatId, { keepTabs, hasRoom: () => isRotated || hasRoom() });
  }, [
    dispatch,
    enter,
    chatId,
    disableChatCardSidebar,
    skipChatCardCloseUntilMsRef,
    hasRoom,
    consumeRotation,
  ]);

  const sharingCompanies = useSharingContext((sharing) => sharing.sharingCompanies);
  const sharedChatCompanies: readonly ProspectCompany[] | null = isShared ? sharingCompanies : null;
  const customers = useCustomerStore();
  const panelFocus = usePanelFocus();
  const open = useOpenTab(panelStore, { hasRoom, panelFocus, onUserOpen });
  usePanelEvents({
    chatId,
    disableChatCardSidebar,
    onBlocked(action) {
      props.onBlockedSidebarAction?.(action);
      // The chat store counts every pressed report as open. It may receive the event after this handler.
      if (action.type === 'report') queueMicrotask(() => chatStore.getState().setReportPreviewVisable(false));
    },
    readMessages: source.feed.read,
    onlyLoadedCompanies: isShared,
    // Read when an event arrives: this hook does not re-render when companies are loaded.
    findCompany: (id) =>
      (sharedChatCompanies ?? customers.getState().chatCardCompanies).find((company) => company.id === id),
    open,
    onCard(card) {
      if (!isShared) recordChatCardOnConversation(navigationStore, chatId, card);
      if (card.name) dispatch({ type: 'rename', key: prospectListTab(card.id, '').key, label: card.name });
    },
  });
  useReportNames(source.feed, state.tabs, dispatch);

  const { card, count } = useChatCard(
    chatId,
    conversation,
    source.feed,
    !isShared && !disableChatCardSidebar,
  );
  useAutoOpening({
    state,
    card,
    dispatch,
    isAllowed: !disableChatCardSidebar && !isShared && source.phase === 'ready',
    hasRoom,
  });
  useMarkOpenReport(chatStore, state);

  // A shared chat may have companies without a list.
  const hasProspects =
    !disableChatCardSidebar && (sharedChatCompanies ? sharedChatCompanies.length > 0 : card !== null);
  const openProspects = () => open(prospectListTab(card?.id ?? 0, card?.name));
  const close = () => dispatch({ type: 'close' });
  const handlers = useStableFunctions({
    handleOpenCurrentChatCardSidebar() {
      if (store.getState().isOpen) close();
      else if (hasProspects) openProspects();
    },
    handleToggleAgentSidebar() {
      if (onPhone && props.mobileOnOpenAgentConfig) return props.mobileOnOpenAgentConfig();
      const agentId = Number(conversation?.agent_id) || null;
      // The focus stays on the pressed button.
      panelFocus.noteOpening(false);
      if (store.getState().agentId !== null) dispatch({ type: 'close agent' });
      else if (agentId && !disableChatCardSidebar) dispatch({ type: 'open agent', agentId });
    },
    closeRightPanel: close,
  });
  const controls: SidePanelControls = useStableRecord({
    ...handlers,
    rightPanelOpen: state.isOpen || state.agentId !== null,
    prospects: useStableRecord(!isShared && card ? { count } : null),
  });
  useEffect(() => onControls(controls), [onControls, controls]);

  const openSharedProspects = useEffectEvent(() => {
    // On phones they open as a sheet, which needs no room beside the chat.
    if (onPhone || hasRoom()) openProspects();
  });
  const opensSharedProspects = isShared && hasProspects && !props.onOpenSharingProspects;
  // Only once, so that the panel stays closed after the user closes it.
  useEffect(() => {
    if (opensSharedProspects) openSharedProspects();
  }, [opensSharedProspects]);

  return { state, dispatch, open, onPhone, hasRoom, sharedChatCompanies, panelFocus, place };
}

/** In a chat with a prospect list, opens the panel with its stored tabs or this list, unless the user has closed it. */
function useAutoOpening(options: {
  state: PanelState;
  card: FoundCard | null;
  isAllowed: boolean;
  hasRoom(): boolean;
  dispatch(action: PanelAction): void;
}): void {
  const { state, card, isAllowed, hasRoom, dispatch } = options;
  const { visit, isRestored, isOpen, closedByUser, agentId } = state;
  const shouldOpen = isAllowed && isRestored && !isOpen && !closedByUser && agentId === null && card !== null;
  const hasTabs = state.tabs.length > 0;
  const cardId = card?.id ?? 0;
  const cardName = card?.name ?? '';
  useEffect(() => {
    if (!shouldOpen) return;
    return runWhenIdle(() => {
      if (!hasRoom()) return;
      if (hasTabs) dispatch({ type: 'show', visit });
      else dispatch({ type: 'open', visit, tab: prospectListTab(cardId, cardName) });
    });
  }, [shouldOpen, hasTabs, visit, cardId, cardName, hasRoom, dispatch]);
}

/**
 * Stores whether a report is open, and of which answer: its card is highlighted, and the sidebar makes room. When a card is pressed,
 * the chat store has already set this.
 */
function useMarkOpenReport(chat: StoreApi<ChatContextValue>, { isOpen, tabs, activeKey }: PanelState): void {
  const tab = isOpen ? tabs.find(({ key }) => key === activeKey) : undefined;
  const isReport = tab?.kind === 'report';
  const messageId = isReport ? (tab.messageId ?? null) : null;
  useEffect(() => {
    const { setReportPreviewMid, setReportPreviewVisable } = chat.getState();
    const mark = (isVisible: boolean, id: MessageId | null) => {
      setReportPreviewMid(id);
      setReportPreviewVisable(isVisible);
    };
    mark(isReport, messageId);
    return () => mark(false, null);
  }, [chat, isReport, messageId]);
}
