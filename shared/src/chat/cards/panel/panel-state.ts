import type { ChatCardSidebarTab } from './tabs';

/** State of the panel beside one chat. */
export interface PanelState {
  chatId: number;
  /**
   * Incremented each time a chat is opened. Async results carry the visit they belong to and are ignored if
   * it is outdated.
   */
  visit: number;
  /** The stored state of this chat's panel has been loaded. */
  isRestored: boolean;
  tabs: readonly ChatCardSidebarTab[];
  activeKey: string;
  isOpen: boolean;
  /**
   * The user has closed the panel, or opened an agent's settings in its place. It then opens only by a press or for a new result.
   */
  closedByUser: boolean;
  /** The agent whose settings replace the tabs. */
  agentId: number | null;
  /** Keys of tabs that the user closed; further records of the same answer do not reopen them. */
  dismissed: readonly string[];
  /** True for a panel that was just opened; a restored panel appears without animation. */
  slidesIn: boolean;
}

export interface StoredPanel {
  tabs: readonly ChatCardSidebarTab[];
  activeKey: string;
  isOpen: boolean;
  closedByUser: boolean;
}

export type PanelAction =
  /** `keepTabs`: an open panel moves along, because a request to the composer has just opened this chat. */
  | { type: 'enter'; chatId: number; keepTabs: boolean }
  | { type: 'restore'; visit: number; panel: StoredPanel | null }
  | {
      type: 'open';
      tab: ChatCardSidebarTab;
      visit?: number;
      /** A streaming answer requests the same tab again and again; only the first request counts. */
      isUpdate?: boolean;
      /** Adds the tab without opening a closed panel. */
      keepClosed?: boolean;
      /** Adds the tab without activating it, so as not to interrupt work in the open panel or in the agent's settings. */
      inBackground?: boolean;
    }
  | { type: 'show'; visit: number }
  | { type: 'activate'; key: string }
  | { type: 'rename'; key: string; label: string }
  | { type: 'close tab'; key: string }
  | { type: 'close' }
  | { type: 'open agent'; agentId: number }
  | { type: 'close agent' }
  | { type: 'disable' };

const EMPTY = {
  tabs: [],
  activeKey: '',
  isOpen: false,
  closedByUser: false,
  agentId: null,
  dismissed: [],
  slidesIn: false,
} satisfies Partial<PanelState>;

export const NO_PANEL: PanelState = { ...EMPTY, chatId: -1, visit: 0, isRestored: false };

/** There is only one tab for prospect lists, and a report keeps its tab when it gets its storage key. */
function usesSameTab(one: ChatCardSidebarTab, other: ChatCardSidebarTab): boolean {
  if (one.key === other.key || (one.kind === 'prospects' && other.kind === 'prospects')) return true;
  return (
    one.kind === 'report' &&
    other.kind === 'report' &&
    one.messageId !== undefined &&
    String(one.messageId) === String(other.messageId)
  );
}

function putTab(tabs: readonly ChatCardSidebarTab[], tab: ChatCardSidebarTab): readonly ChatCardSidebarTab[] {
  const index = tabs.findIndex((other) => usesSameTab(other, tab));
  return index < 0 ? [...tabs, tab] : tabs.with(index, tab);
}

export function panelReducer(state: PanelState, action: PanelAction): PanelState {
  if ('visit' in action && action.visit !== undefined && action.visit !== state.visit) return state;
  switch (action.type) {
    case 'enter': {
      const { chatId, keepTabs } = action;
      const next = { chatId, visit: state.visit + 1 };
      if (keepTabs && state.isOpen) return { ...state, ...next, isRestored: true };
      const agentId = keepTabs ? state.agentId : null;
      const mayHaveStoredPanel = chatId > 0;
      // The tabs of a closed panel do not move along: they would replace the stored ones of the opened chat.
      return { ...EMPTY, ...next, agentId, isRestored: !mayHaveStoredPanel };
    }
    case 'restore': {
      const { panel } = action;
      const hasAgent = state.agentId !== null;
      // Tabs opened while the stored state was loading stay, and stay active.
      const tabs = state.tabs.reduce(putTab, panel?.tabs ?? []);
      const nextActiveKey = [state.activeKey, panel?.activeKey].find((key) =>
        tabs.some((tab) => tab.key === key),
      );
      return {
        ...state,
        isRestored: true,
        tabs,
        activeKey: nextActiveKey ?? tabs[0]?.key ?? '',
        isOpen: state.isOpen || (panel?.isOpen === true && tabs.length > 0 && !hasAgent),
        // Opening an agent's settings counts like closing the panel.
        closedByUser: !state.isOpen && (panel?.closedByUser === true || hasAgent),
      };
    }
    case 'open': {
      const { tab, isUpdate = false, keepClosed = false, inBackground = false } = action;
      const isExistingTab = state.tabs.some(({ key }) => key === tab.key);
      if (isUpdate && state.dismissed.includes(tab.key)) return state;
      // Ignores a repeated update, unless the panel was only closed for lack of room: it may open now.
      if (isUpdate && isExistingTab && (state.closedByUser || state.isOpen)) return state;
      const tabs = putTab(state.tabs, tab);
      if (keepClosed && !state.isOpen) return { ...state, tabs, activeKey: tab.key };
      // For example a new prospect list in place of the visible one: it stays active under its new key.
      const replacesVisibleTab =
        state.agentId === null &&
        state.tabs.some((other) => other.key === state.activeKey && usesSameTab(other, tab));
      if (inBackground && !replacesVisibleTab) return { ...state, tabs };
      return {
        ...state,
        tabs,
        activeKey: tab.key,
        isOpen: true,
        closedByUser: false,
        agentId: null,
        dismissed: state.dismissed.filter((key) => key !== tab.key),
        slidesIn: !state.isOpen && state.agentId === null,
      };
    }
    case 'show':
      return state.isOpen || !state.tabs.length ? state : { ...state, isOpen: true, slidesIn: true };
    case 'activate':
      return state.tabs.some(({ key }) => key === action.key) ? { ...state, activeKey: action.key } : state;
    case 'rename': {
      const index = state.tabs.findIndex(({ key }) => key === action.key);
      const tab = state.tabs[index];
      if (!tab || tab.label === action.label) return state;
      return { ...state, tabs: state.tabs.with(index, { ...tab, label: action.label }) };
    }
    case 'close tab': {
      const tabs = state.tabs.filter(({ key }) => key !== action.key);
      const dismissed = [...state.dismissed, action.key];
      if (!tabs.length)
        return { ...state, tabs, dismissed, activeKey: '', isOpen: false, closedByUser: true };
      const activeKey = action.key === state.activeKey ? (tabs[0]?.key ?? '') : state.activeKey;
      return { ...state, tabs, dismissed, activeKey };
    }
    case 'close':
      return { ...state, isOpen: false, closedByUser: true };
    case 'open agent':
      return {
        ...state,
        isOpen: false,
        closedByUser: true,
        agentId: action.agentId,
        slidesIn: !state.isOpen,
      };
    case 'close agent':
      return { ...state, agentId: null };
    case 'disable':
      // Belongs to no chat, so that later actions do not change the stored panel of the last one.
      return { ...NO_PANEL, visit: state.visit + 1 };
  }
}
