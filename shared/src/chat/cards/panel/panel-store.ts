import { createStore, type StoreApi } from 'zustand/vanilla';
import { loadStoredPanel, saveStoredPanel } from './panel-cache';
import { NO_PANEL, panelReducer, type PanelAction, type PanelState } from './panel-state';

interface EnterOptions {
  keepTabs?: boolean;
  /** If there is no room beside the chat, a restored panel stays closed. */
  hasRoom?: () => boolean;
}

export interface PanelStore {
  store: StoreApi<PanelState>;
  dispatch(action: PanelAction): void;
  /** Restores a chat's panel, or with `keepTabs` takes an open panel along. */
  enter(chatId: number, options?: EnterOptions): Promise<void>;
}

const isSamePanel = (one: PanelState, other: PanelState): boolean =>
  one.chatId === other.chatId &&
  one.tabs === other.tabs &&
  one.activeKey === other.activeKey &&
  one.isOpen === other.isOpen &&
  one.closedByUser === other.closedByUser;

/**
 * Creates the panel's store. `isStored` is false for shared chats, whose panels are not stored on the device.
 */
export function createPanelStore(isStored = true): PanelStore {
  const store = createStore<PanelState>(() => NO_PANEL);
  /** The visit whose panel is closed only for lack of room. It stays stored as open, unless the user closes it. */
  let hiddenVisit: number | null = null;
  const dispatch = (action: PanelAction) => store.setState(panelReducer(store.getState(), action), true);

  store.subscribe((state, before) => {
    if (!isStored || !state.isRestored || !(state.chatId > 0) || isSamePanel(state, before)) return;
    // A panel that was never used must not overwrite the stored one.
    if (state.tabs.length || state.closedByUser) {
      const staysStoredAsOpen = hiddenVisit === state.visit && !state.closedByUser;
      saveStoredPanel(state.chatId, staysStoredAsOpen ? { ...state, isOpen: true } : state);
    }
  });

  return {
    store,
    dispatch,
    async enter(chatId, { keepTabs = false, hasRoom = () => true } = {}) {
      dispatch({ type: 'enter', chatId, keepTabs });
      const { visit, isRestored } = store.getState();
      if (isRestored) return;
      const panel = isStored ? await loadStoredPanel(chatId) : null;
      const isHidden = panel?.isOpen === true && !hasRoom();
      if (isHidden) hiddenVisit = visit;
      dispatch({ type: 'restore', visit, panel: isHidden ? { ...panel, isOpen: false } : panel });
    },
  };
}
