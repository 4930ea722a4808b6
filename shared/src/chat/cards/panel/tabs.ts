import type { MessageId, TendataMessageAction } from '@/conversation/types';
import { getCompanyChatFileDisplayName } from '@/prospects/data/chat-links';
import type { CompanyReportFile } from '@/prospects/data/company';
import { nextRequestId } from '@/prospects/profile/next-request-id';
import { analysisTabKey, companyDetailTabKey, companyReportTabKey } from '@/prospects/profile/tab-keys';
import { normalizeReportFileKey } from '@/reports/report-key';
import { normalizeChatId } from '@/routing/chat-link';
import { getReportLabel } from '../results/card-texts';
import type { ChatCardSidebarTab } from './panel-tab';
import { buildReportTabKey, customsTabKey, messageReportTabKey, prospectListTabKey } from './tab-keys';

const UNTITLED_LIST = '潜客列表';

export const prospectListTab = (cardId: number, name: string | undefined): ChatCardSidebarTab => ({
  kind: 'prospects',
  key: prospectListTabKey(cardId),
  label: name?.trim() || UNTITLED_LIST,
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
  key: customsTabKey(messageId),
  label: name?.trim() || '海关数据',
  messageId,
  chatId,
  ...(action && { action }),
});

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
  return {
    kind: 'report',
    key: buildReportTabKey(
      reportKey,
      companyId !== undefined && fileId
        ? companyReportTabKey(companyId, fileId)
        : messageReportTabKey(messageId ?? ''),
    ),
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
