import type { MessageId, TendataMessageAction } from '@/conversation/types';
import { getCompanyChatFileDisplayName } from '@/prospects/data/chat-links';
import type { CompanyReportFile } from '@/prospects/data/company';
import { nextRequestId } from '@/prospects/profile/next-request-id';
import { analysisTabKey, companyDetailTabKey, companyReportTabKey } from '@/prospects/profile/tab-keys';
import { normalizeReportFileKey } from '@/reports/report-key';
import { normalizeChatId } from '@/routing/chat-link';
import { getReportLabel } from '../results/card-texts';

/** Accessible name of the tab list, and of the sheet around it on phones. */
export const PANEL_LABEL = '打开的结果';

/**
 * A tab of the panel beside the chat, as plain data; `TabContent` renders it. A new `editRequestId` makes the company's profile open
 * its form, a new `analysisRequestId` makes it scroll to the analysis.
 */
export type ChatCardSidebarTab = { key: string; label: string } & (
  | { kind: 'prospects'; cardId: number }
  | { kind: 'company'; companyId: number; editRequestId?: number; analysisRequestId?: number }
  /** A company with what one chat found out about it. */
  | { kind: 'analysis'; companyId: number; chatId: string; analysisRequestId?: number }
  /** `action`: the records when the tab was opened, if an answer opened it. */
  | { kind: 'customs'; messageId: MessageId; chatId: number; action?: TendataMessageAction }
  | {
      kind: 'report';
      /** The report's storage key; missing if the tab was opened while the report was being written. */
      reportKey?: string;
      messageId?: MessageId;
      fileId?: string;
      companyId?: number;
      /** The chat that wrote the report, if known. */
      sourceChatId?: string;
    }
);
type TabKind = ChatCardSidebarTab['kind'];
export type TabOf<Kind extends TabKind> = Extract<ChatCardSidebarTab, { kind: Kind }>;

export const prospectListTab = (cardId: number, name: string | undefined): ChatCardSidebarTab => ({
  kind: 'prospects',
  key: `chat-card-${cardId}`,
  label: name?.trim() || '潜客列表',
  cardId,
});

/**
 * `edit` opens the company's form, `analysis` scrolls to its analysis. The new request id makes this happen even if the
 * tab is already open.
 */
export const companyTab = (
  companyId: number,
  name: string | undefined,
  { edit = false, analysis = false }: { edit?: boolean; analysis?: boolean } = {},
): ChatCardSidebarTab => ({
  kind: 'company',
  key: companyDetailTabKey(companyId),
  label: name?.trim() || `Company ${companyId}`,
  companyId,
  ...(edit && { editRequestId: nextRequestId() }),
  ...(analysis && { analysisRequestId: nextRequestId() }),
});

export const analysisTab = (
  companyId: number,
  chatId: string,
  name: string | undefined,
): ChatCardSidebarTab => ({
  kind: 'analysis',
  key: analysisTabKey(companyId, chatId),
  label: name?.trim() || 'AI 分析',
  companyId,
  chatId,
  analysisRequestId: nextRequestId(),
});

export const customsTab = (
  messageId: MessageId,
  chatId: number,
  name: string | undefined,
  action?: TendataMessageAction,
): ChatCardSidebarTab => ({
  kind: 'customs',
  key: `tendata-${messageId}`,
  label: name?.trim() || '海关数据',
  messageId,
  chatId,
  ...(action && { action }),
});

const REPORT_KEY_TAB_PREFIX = 'report-key-';

/** Default label of a report's tab. */
export const defaultReportLabel = (reportKey: string | undefined): string =>
  reportKey ? getReportLabel(reportKey, '') : '报告预览';

export function reportTab(report: {
  reportKey?: string;
  messageId?: MessageId;
  name?: string | undefined;
  sourceChatId?: string | null;
  /** For reports listed in a company's profile. */
  companyId?: number;
  fileId?: string;
}): ChatCardSidebarTab {
  const { messageId, name, companyId, fileId, sourceChatId } = report;
  const reportKey = normalizeReportFileKey(report.reportKey?.trim());
  const keyWithoutReport =
    companyId !== undefined && fileId
      ? companyReportTabKey(companyId, fileId)
      : `message-report-${messageId ?? ''}`;
  return {
    kind: 'report',
    key: reportKey ? REPORT_KEY_TAB_PREFIX + reportKey.replaceAll('/', '--') : keyWithoutReport,
    label: name?.trim() || defaultReportLabel(reportKey),
    ...(reportKey && { reportKey }),
    ...(messageId !== undefined && { messageId }),
    ...(companyId !== undefined && { companyId }),
    ...(fileId && { fileId }),
    ...(sourceChatId && { sourceChatId }),
  };
}

/** Creates the tab of a report listed in a company's profile. */
export const companyReportTab = (companyId: number, file: CompanyReportFile): ChatCardSidebarTab =>
  reportTab({
    reportKey: file.key ?? '',
    name: getCompanyChatFileDisplayName(file),
    companyId,
    fileId: String(file.id),
    sourceChatId: normalizeChatId(file.chat_id),
  });

/** A tab in storage. Its kind follows from its key and from the ids it has. */
export interface TabSnapshot {
  key: string;
  label: string;
  chatCardId?: number;
  companyBasicId?: number;
  linkedChatId?: string;
  fileId?: string;
  reportKey?: string;
  messageId?: string;
  sourceChatId?: string;
}
interface StoredTab<Tab extends ChatCardSidebarTab = ChatCardSidebarTab> {
  write(tab: Tab): Omit<TabSnapshot, 'key' | 'label'>;
  /** Returns null for an entry of another kind. */
  read(stored: TabSnapshot, chatId: number): Omit<Tab, 'kind' | 'key' | 'label'> | null;
}

/** How each kind of tab is stored. An entry belongs to the first kind that can read it. */
const STORED_TABS: { [Kind in TabKind]: StoredTab<TabOf<Kind>> } = {
  prospects: {
    write: ({ cardId }) => ({ chatCardId: cardId }),
    read: ({ chatCardId }) => (chatCardId ? { cardId: chatCardId } : null),
  },
  customs: {
    write: ({ chatId }) => ({ sourceChatId: String(chatId) }),
    read({ key, sourceChatId }, chatId) {
      const messageId = /^tendata-(.+)$/.exec(key)?.[1];
      return messageId ? { messageId, chatId: Number(sourceChatId ?? chatId) } : null;
    },
  },
  analysis: {
    write: ({ companyId, chatId }) => ({ companyBasicId: companyId, linkedChatId: chatId }),
    read: ({ companyBasicId: companyId, linkedChatId: chatId }) =>
      companyId && chatId ? { companyId, chatId } : null,
  },
  company: {
    write: ({ companyId }) => ({ companyBasicId: companyId }),
    // Reports of a company have its id too, but another key.
    read: ({ key, companyBasicId: companyId }) =>
      companyId && key === companyDetailTabKey(companyId) ? { companyId } : null,
  },
  report: {
    write: ({ reportKey, messageId, fileId, companyId, sourceChatId }) => ({
      ...(reportKey && { reportKey }),
      ...(messageId !== undefined && { messageId: String(messageId) }),
      ...(fileId && { fileId }),
      ...(companyId !== undefined && { companyBasicId: companyId }),
      ...(sourceChatId && { sourceChatId }),
    }),
    read({ key, reportKey: storedKey, messageId, fileId, companyBasicId: companyId, sourceChatId }) {
      // Tabs of earlier versions only have it in their key, where a "/" and a "--" look the same.
      const keyInTabKey = key.startsWith(REPORT_KEY_TAB_PREFIX)
        ? key.slice(REPORT_KEY_TAB_PREFIX.length)
        : '';
      const reportKey = storedKey || keyInTabKey.replaceAll('--', '/');
      if (!reportKey && !messageId) return null;
      return {
        ...(reportKey && { reportKey }),
        ...(messageId && { messageId }),
        ...(fileId && { fileId }),
        ...(companyId && { companyId }),
        ...(sourceChatId && { sourceChatId }),
      };
    },
  },
};

export function snapshotFromTab(tab: ChatCardSidebarTab): TabSnapshot {
  const { write }: StoredTab = STORED_TABS[tab.kind];
  return { key: tab.key, label: tab.label, ...write(tab) };
}

export function tabFromSnapshot(stored: TabSnapshot, chatId: number): ChatCardSidebarTab | null {
  const { key, label } = stored;
  for (const [kind, { read }] of Object.entries<StoredTab>(STORED_TABS)) {
    const fields = read(stored, chatId);
    if (fields) return { kind, key, label, ...fields } as ChatCardSidebarTab;
  }
  return null;
}
