import { createStore, type StoreApi } from 'zustand/vanilla';
import type { ChatId } from '@/conversation/types';
import { loadChatCardSidebarCache, saveChatCardSidebarCache } from './panel-cache';
import { NO_PANEL, panelReducer, type PanelAction, type PanelState } from './panel-state';

interface EnterOptions {
  keepTabs?: boolean;
  /** Where the panel would cover the chat it comes only when it is asked for. */
  hasRoom?: () => boolean;
}

export interface PanelStore {
  store: StoreApi<PanelState>;
  dispatch(action: PanelAction): void;
  /** Shows a chat's panel as it was left, or takes the open tabs along into it. */
  enter(chatId: ChatId, options?: EnterOptions): Promise<void>;
}

const isSamePanel = (one: PanelState, other: PanelState): boolean =>
  one.chatId === other.chatId &&
  one.tabs === other.tabs &&
  one.activeKey === other.activeKey &&
  one.isOpen === other.isOpen &&
  one.closedByUser === other.closedByUser;

/** The panel's state with its memory. A shared chat's panel remembers nothing. */
export function createPanelStore(remembers = true): PanelStore {
  const store = createStore<PanelState>(() => NO_PANEL);
  /** The visit whose panel is remembered as open, but stays closed for want of room. */
  let hiddenVisit: number | null = null;
  const dispatch = (action: PanelAction) => store.setState(panelReducer(store.getState(), action), true);

  store.subscribe((state, before) => {
    if (!remembers || !state.isRestored || !(Number(state.chatId) > 0) || isSamePanel(state, before)) return;
    // A panel that never had anything leaves what was remembered alone.
    if (state.tabs.length || state.isOpen || state.closedByUser) {
      const isHidden = hiddenVisit === state.visit && !state.closedByUser;
      saveChatCardSidebarCache(state.chatId, isHidden ? { ...state, isOpen: true } : state);
    }
  });

  return {
    store,
    dispatch,
    async enter(chatId, { keepTabs = false, hasRoom = () => true } = {}) {
      dispatch({ type: 'enter', chatId, keepTabs });
      const { visit, isRestored } = store.getState();
      if (isRestored) return;
      const panel = remembers ? await loadChatCardSidebarCache(chatId) : null;
      const isHidden = panel?.isOpen === true && !hasRoom();
      if (isHidden) hiddenVisit = visit;
      dispatch({ type: 'restore', visit, panel: isHidden ? { ...panel, isOpen: false } : panel });
    },
  };
}
