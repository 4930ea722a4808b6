import type { ChatId } from '@/conversation/types';
import type { ChatCardSidebarTab } from './panel-tab';

/** The panel beside one chat. */
export interface PanelState {
  chatId: ChatId;
  /** Counts the chats shown here. Whoever has waited names the visit that he belongs to. */
  visit: number;
  /** What was remembered of the chat's panel has been read. */
  isRestored: boolean;
  tabs: readonly ChatCardSidebarTab[];
  activeKey: string;
  isOpen: boolean;
  /** Then nothing opens the panel but the user, and what a new answer brings. */
  closedByUser: boolean;
  /** The agent whose settings stand in the panel's place. */
  agentId: number | null;
  /** Tabs that the user has closed; an answer that goes on adding to them does not bring them back. */
  dismissed: readonly string[];
  /** It was opened just now, so it slides in; a restored panel stands in its place at once. */
  slidesIn: boolean;
}

export interface RememberedPanel {
  tabs: readonly ChatCardSidebarTab[];
  activeKey: string;
  isOpen: boolean;
  closedByUser: boolean;
}

export type PanelAction =
  | { type: 'enter'; chatId: ChatId; keepTabs: boolean }
  | { type: 'restore'; visit: number; panel: RememberedPanel | null }
  /**
   * `isWaiting`: a closed panel stays closed and has the tab when it is asked for; `isBehind`: what stands in front stays
   * there.
   */
  | {
      type: 'open';
      tab: ChatCardSidebarTab;
      visit?: number;
      isAutomatic?: boolean;
      isWaiting?: boolean;
      isBehind?: boolean;
    }
  | { type: 'show'; visit?: number }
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

/** One tab is the list of prospects, whatever its card, and a report keeps its tab when it gets its storage key. */
function isSamePlace(one: ChatCardSidebarTab, other: ChatCardSidebarTab): boolean {
  if (one.key === other.key || (one.kind === 'prospects' && other.kind === 'prospects')) return true;
  return (
    one.kind === 'report' &&
    other.kind === 'report' &&
    one.messageId !== undefined &&
    String(one.messageId) === String(other.messageId)
  );
}

function putTab(tabs: readonly ChatCardSidebarTab[], tab: ChatCardSidebarTab): readonly ChatCardSidebarTab[] {
  const at = tabs.findIndex((other) => isSamePlace(other, tab));
  return at < 0 ? [...tabs, tab] : tabs.with(at, tab);
}

export function panelReducer(state: PanelState, action: PanelAction): PanelState {
  if ('visit' in action && action.visit !== undefined && action.visit !== state.visit) return state;
  switch (action.type) {
    case 'enter': {
      const { chatId, keepTabs } = action;
      const next = { chatId, visit: state.visit + 1 };
      return keepTabs
        ? { ...state, ...next, isRestored: true }
        : { ...EMPTY, ...next, isRestored: !(Number(chatId) > 0) };
    }
    case 'restore': {
      const { panel } = action;
      // What has been opened while the panel was being read stays, and in front.
      const tabs = state.tabs.reduce(putTab, panel?.tabs ?? []);
      const wanted = [state.activeKey, panel?.activeKey].find((key) => tabs.some((tab) => tab.key === key));
      return {
        ...state,
        isRestored: true,
        tabs,
        activeKey: wanted ?? tabs[0]?.key ?? '',
        isOpen: state.isOpen || (panel?.isOpen === true && tabs.length > 0),
        closedByUser: !state.isOpen && panel?.closedByUser === true,
      };
    }
    case 'open': {
      const { tab, isAutomatic = false, isWaiting = false, isBehind = false } = action;
      const known = state.tabs.some(({ key }) => key === tab.key);
      if (isAutomatic && state.dismissed.includes(tab.key)) return state;
      if (isAutomatic && known && (state.closedByUser || state.isOpen)) return state;
      if (isWaiting && !state.isOpen) return { ...state, tabs: putTab(state.tabs, tab), activeKey: tab.key };
      const front = state.agentId === null && state.tabs.find(({ key }) => key === state.activeKey);
      if (isBehind && !(front && isSamePlace(front, tab))) return { ...state, tabs: putTab(state.tabs, tab) };
      return {
        ...state,
        tabs: putTab(state.tabs, tab),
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
      const at = state.tabs.findIndex(({ key }) => key === action.key);
      const tab = state.tabs[at];
      if (!tab || tab.label === action.label) return state;
      return { ...state, tabs: state.tabs.with(at, { ...tab, label: action.label }) };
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
      return { ...state, ...EMPTY };
  }
}
