import type { ChatId } from '@/conversation/types';
import type { ProspectCompany } from '@/prospects/data/company';

/** A tab of the side panel. */
export type AudienceWorkspaceTab =
  | { key: string; kind: 'chat'; chatId: ChatId }
  /** `company` is a snapshot from when the tab was opened. */
  | { key: string; kind: 'company'; company: ProspectCompany };

export interface SideTabs {
  /** Chats first, then companies, each in the order of opening. */
  tabs: readonly AudienceWorkspaceTab[];
  activeKey: string | null;
}
export const NO_TABS: SideTabs = { tabs: [], activeKey: null };

function open({ tabs }: SideTabs, tab: AudienceWorkspaceTab): SideTabs {
  if (tabs.some(({ key }) => key === tab.key)) return { tabs, activeKey: tab.key };
  const chats = tabs.filter(({ kind }) => kind === 'chat');
  const companies = tabs.filter(({ kind }) => kind === 'company');
  return {
    tabs: tab.kind === 'chat' ? [...chats, tab, ...companies] : [...tabs, tab],
    activeKey: tab.key,
  };
}
export const openChatTab = (state: SideTabs, chatId: ChatId | null): SideTabs =>
  chatId === null ? state : open(state, { key: `chat-${chatId}`, kind: 'chat', chatId });

/** Opens a company and the chat of the runs, which receives questions about it. */
export const openCompanyTab = (
  state: SideTabs,
  company: ProspectCompany,
  runChatId: ChatId | null,
): SideTabs =>
  open(openChatTab(state, runChatId), { key: `company-${company.id}`, kind: 'company', company });

export function closeTab(state: SideTabs, key: string): SideTabs {
  const tabs = state.tabs.filter((tab) => tab.key !== key);
  return { tabs, activeKey: state.activeKey === key ? (tabs[0]?.key ?? null) : state.activeKey };
}
