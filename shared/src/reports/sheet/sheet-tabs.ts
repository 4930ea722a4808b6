import type { ChatId, MessageId } from '@/conversation/types';

/** One tab of the sheet. What it shows follows from the fields it has. */
export interface ReportSheetTab {
  key: string;
  label: string;
  reportKey?: string;
  /** The chat that a report belongs to. */
  reportChatId?: ChatId;
  /** The answer that carries a report without a key of its own. */
  reportMessageId?: MessageId;
  companyId?: number;
  /** The chat whose analysis of the company is shown; without it, the list of those chats. */
  chatId?: ChatId;
  chatCardId?: number;
  chatCardChatId?: ChatId;
  conversationId?: number;
  /** The work of the conversation goes on, also while it only waits for its turn. */
  busy?: boolean;
}
export type SheetTabKind = 'company' | 'conversation' | 'chatCard' | 'report';

export function kindOfTab({ companyId, conversationId, chatCardId }: ReportSheetTab): SheetTabKind {
  if (companyId) return 'company';
  if ((conversationId ?? 0) > 0) return 'conversation';
  return (chatCardId ?? 0) > 0 ? 'chatCard' : 'report';
}

interface SheetTabs {
  /** In the order in which they were opened. */
  tabs: readonly ReportSheetTab[];
  activeKey: string | null;
}
export const NO_TABS: SheetTabs = { tabs: [], activeKey: null };

/** Names that a report's own title may replace. */
export const REPORT_TAB_PLACEHOLDER_LABELS: ReadonlySet<string> = new Set(['报告', '报告预览']);

type Maybe<Value> = Value | null | undefined;
/** 0 for whatever is no id. */
const idOf = (value: unknown): number => (Number.isFinite(Number(value)) ? Math.max(0, Number(value)) : 0);

/** What each thing looks like as a tab; null for what cannot be opened. */
export function reportTab(key: string, label: string, chatId?: Maybe<ChatId>): ReportSheetTab | null {
  const reportKey = key.trim();
  if (!reportKey) return null;
  return {
    key: `bg-report:${reportKey}`,
    label,
    reportKey,
    ...(idOf(chatId) && { reportChatId: chatId! }),
  };
}
export const messageReportTab = (
  chatId: Maybe<ChatId>,
  mid: Maybe<MessageId>,
  label: string,
): ReportSheetTab | null =>
  chatId && mid
    ? { key: `bg-report-msg:${chatId}:${mid}`, label, reportMessageId: mid, reportChatId: chatId }
    : null;
export function companyTab(id: unknown, label: Maybe<string>, chatId?: Maybe<ChatId>): ReportSheetTab | null {
  const companyId = idOf(id);
  if (!companyId) return null;
  return {
    key: `bg-company:${companyId}`,
    label: label?.trim() || '公司详情',
    companyId,
    ...(idOf(chatId) && { chatId: chatId! }),
  };
}
export function chatCardTab(
  id: unknown,
  label: Maybe<string>,
  chatId?: Maybe<ChatId>,
): ReportSheetTab | null {
  const chatCardId = idOf(id);
  if (!chatCardId) return null;
  return {
    key: `bg-chat-card:${chatCardId}`,
    label: label?.trim() || 'AI 分析',
    chatCardId,
    ...(idOf(chatId) && { chatCardChatId: chatId! }),
  };
}
export function conversationTab(id: unknown, label: Maybe<string>): ReportSheetTab | null {
  const conversationId = idOf(id);
  if (!conversationId) return null;
  return { key: `bg-chat:${conversationId}`, label: label?.trim() || '原对话', conversationId };
}

const change = (
  state: SheetTabs,
  key: string,
  update: (tab: ReportSheetTab) => ReportSheetTab,
): SheetTabs => {
  const tabs = state.tabs.map((tab) => (tab.key === key ? update(tab) : tab));
  return tabs.some((tab, at) => tab !== state.tabs[at]) ? { ...state, tabs } : state;
};

/** Brings a tab to the front. One that is open stays as it is, but a company turns to the chat that is asked for. */
export function openTab(state: SheetTabs, tab: ReportSheetTab): SheetTabs {
  if (!state.tabs.some(({ key }) => key === tab.key))
    return { tabs: [...state.tabs, tab], activeKey: tab.key };
  const { chatId } = tab;
  const turned = chatId
    ? change(state, tab.key, (open) => (open.chatId === chatId ? open : { ...open, chatId }))
    : state;
  return { ...turned, activeKey: tab.key };
}

/** Shows a company as one chat has seen it, or the list of those chats. */
export const scopeCompanyTab = (state: SheetTabs, key: string, chatId: ChatId | null): SheetTabs => ({
  ...change(state, key, ({ chatId: _, ...tab }) => ({ ...tab, ...(chatId !== null && { chatId }) })),
  activeKey: key,
});

/** A report that nobody has named takes its own title. */
export function nameReportTab(state: SheetTabs, key: string, title: string): SheetTabs {
  const name = title.trim();
  if (!name) return state;
  return change(state, key, (tab) => {
    const label = tab.label.trim();
    const isUnnamed = !label || REPORT_TAB_PLACEHOLDER_LABELS.has(label);
    return isUnnamed && tab.label !== name ? { ...tab, label: name } : tab;
  });
}

export function closeTab(state: SheetTabs, key: string): SheetTabs {
  const tabs = state.tabs.filter((tab) => tab.key !== key);
  return { tabs, activeKey: state.activeKey === key ? (tabs[0]?.key ?? null) : state.activeKey };
}

/** Tells each conversation whether its work goes on. */
export function markBusy(state: SheetTabs, isBusy: (chatId: number) => boolean): SheetTabs {
  return state.tabs.reduce((now, { key, conversationId = 0 }) => {
    if (!(conversationId > 0)) return now;
    const busy = isBusy(conversationId);
    return change(now, key, (tab) => ((tab.busy ?? false) === busy ? tab : { ...tab, busy }));
  }, state);
}
