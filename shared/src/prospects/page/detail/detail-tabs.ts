import type { ChatId } from '@/conversation/types';
import { getCompanyChatFileDisplayName, getCompanyChatLinkId } from '../../data/chat-links';
import type { CompanyReportFile, ProspectCompany } from '../../data/company';
import { nextRequestId } from '../../profile/next-request-id';
import { analysisTabKey, companyDetailTabKey, companyReportTabKey } from '../../profile/tab-keys';

/** A tab of the detail panel; data only, rendered by its kind. The request ids are from `nextRequestId`. */
export type DetailTab = { key: string; label: string; companyId: number } & (
  | { kind: 'company'; editRequestId?: number }
  | { kind: 'chat'; chatId: ChatId; analysisRequestId: number }
  | { kind: 'report'; file: CompanyReportFile }
);
interface DetailTabs {
  /** In opening order. */
  tabs: readonly DetailTab[];
  activeKey: string;
}
export const NO_TABS: DetailTabs = { tabs: [], activeKey: '' };

export const companyTab = (
  { id, display_name, domain }: ProspectCompany,
  { edit = false }: { edit?: boolean } = {},
): DetailTab => ({
  kind: 'company',
  key: companyDetailTabKey(id),
  label: display_name?.trim() || domain?.trim() || `Company ${id}`,
  companyId: id,
  ...(edit && { editRequestId: nextRequestId() }),
});

export function chatTab(companyId: number, chatId: ChatId, company: ProspectCompany | undefined): DetailTab {
  const link = company?.chats?.find((one) => getCompanyChatLinkId(one) === String(chatId));
  const label = link?.chat?.name?.trim() || 'AI 分析';
  const key = analysisTabKey(companyId, String(chatId));
  return { kind: 'chat', key, label, companyId, chatId, analysisRequestId: nextRequestId() };
}

export const reportTab = (companyId: number, file: CompanyReportFile): DetailTab => ({
  kind: 'report',
  key: companyReportTabKey(companyId, String(file.id)),
  label: getCompanyChatFileDisplayName(file),
  companyId,
  file,
});

/** Opens a tab or activates the existing one. A company's tab is replaced, to apply a new `editRequestId`. */
export function openTab({ tabs }: DetailTabs, tab: DetailTab): DetailTabs {
  const isOpen = tabs.some(({ key }) => key === tab.key);
  const updated = tabs.map((one) => (one.key === tab.key && tab.kind === 'company' ? tab : one));
  return { tabs: isOpen ? updated : [...tabs, tab], activeKey: tab.key };
}

export function filterTabs(state: DetailTabs, predicate: (tab: DetailTab) => boolean): DetailTabs {
  const tabs = state.tabs.filter(predicate);
  if (tabs.length === state.tabs.length) return state;
  const isActiveLeft = tabs.some(({ key }) => key === state.activeKey);
  return { tabs, activeKey: isActiveLeft ? state.activeKey : (tabs[0]?.key ?? '') };
}
