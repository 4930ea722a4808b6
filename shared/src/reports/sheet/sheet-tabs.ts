import type { ChatId, MessageId } from '@/conversation/types';

/** One tab of the sheet. Its kind follows from the fields it has. */
export interface ReportSheetTab {
  key: string;
  label: string;
  reportKey?: string;
  /** The chat of the report. */
  reportChatId?: ChatId;
  /** The answer with the report, if the report has no storage key. */
  reportMessageId?: MessageId;
  companyId?: number;
  /** The chat whose analysis of the company is shown. If omitted, the list of such chats is shown. */
  chatId?: ChatId;
  chatCardId?: number;
  chatCardChatId?: ChatId;
  conversationId?: number;
  /** The conversation's background checks are queued or running. */
  busy?: boolean;
}
export type SheetTabKind = 'company' | 'conversation' | 'chatCard' | 'report';

export function kindOfTab({ companyId, conversationId, chatCardId }: ReportSheetTab): SheetTabKind {
  if (companyId) return 'company';
  if ((conversationId ?? 0) > 0) return 'conversation';
  return (chatCardId ?? 0) > 0 ? 'chatCard' : 'report';
}

interface SheetTabs {
  /** In the order of opening. */
  tabs: readonly ReportSheetTab[];
  activeKey: string | null;
}
export const NO_TABS: SheetTabs = { tabs: [], activeKey: null };

/** Default labels, replaced by the report's own title. */
const REPORT_TAB_PLACEHOLDER_LABELS: ReadonlySet<string> = new Set(['报告', '报告预览']);

type Maybe<Value> = Value | null | undefined;
/** Returns 0 for invalid ids. */
const idOf = (value: unknown): number => (Number.isFinite(Number(value)) ? Math.max(0, Number(value)) : 0);

export const reportTabKey = (reportKey: string): string => `bg-report:${reportKey.trim()}`;

/** The next functions create tabs; null if the target has no valid id or key. */
export function reportTab(key: string, label: string, chatId?: Maybe<ChatId>): ReportSheetTab | null {
  const reportKey = key.trim();
  if (!reportKey) return null;
  return {
    key: reportTabKey(reportKey),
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

const updateTab = (
  state: SheetTabs,
  key: string,
  update: (tab: ReportSheetTab) => ReportSheetTab,
): SheetTabs => {
  const tabs = state.tabs.map((tab) => (tab.key === key ? update(tab) : tab));
  return tabs.some((tab, index) => tab !== state.tabs[index]) ? { ...state, tabs } : state;
};

/**
 * Opens a tab or activates the open one. An open company tab switches to the requested chat, an open conversation takes the name of
 * the company whose result it now shows.
 */
export function openTab(state: SheetTabs, tab: ReportSheetTab): SheetTabs {
  if (!state.tabs.some(({ key }) => key === tab.key))
    return { tabs: [...state.tabs, tab], activeKey: tab.key };
  const { chatId, conversationId, label } = tab;
  const updated = updateTab(state, tab.key, (open) => ({
    ...open,
    ...(chatId && { chatId }),
    ...(conversationId && { label }),
  }));
  return { ...updated, activeKey: tab.key };
}

/** Shows a company's analysis from one chat, or with null the list of such chats. */
export const scopeCompanyTab = (state: SheetTabs, key: string, chatId: ChatId | null): SheetTabs => ({
  ...updateTab(state, key, ({ chatId: _, ...tab }) => ({ ...tab, ...(chatId !== null && { chatId }) })),
  activeKey: key,
});

/** Replaces a default label with the report's own title. */
export function nameReportTab(state: SheetTabs, key: string, title: string): SheetTabs {
  const name = title.trim();
  if (!name) return state;
  return updateTab(state, key, (tab) => {
    const label = tab.label.trim();
    const isUnnamed = !label || REPORT_TAB_PLACEHOLDER_LABELS.has(label);
    return isUnnamed && tab.label !== name ? { ...tab, label: name } : tab;
  });
}

export function closeTab(state: SheetTabs, key: string): SheetTabs {
  const tabs = state.tabs.filter((tab) => tab.key !== key);
  return { tabs, activeKey: state.activeKey === key ? (tabs[0]?.key ?? null) : state.activeKey };
}

/** Updates the busy state of all conversation tabs. */
export function markBusy(state: SheetTabs, isBusy: (chatId: number) => boolean): SheetTabs {
  return state.tabs.reduce((current, { key, conversationId = 0 }) => {
    if (!(conversationId > 0)) return current;
    const busy = isBusy(conversationId);
    return updateTab(current, key, (tab) => ((tab.busy ?? false) === busy ? tab : { ...tab, busy }));
  }, state);
}
