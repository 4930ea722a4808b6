import type { Ref } from 'react';
import type { ChatComposerRequest } from '@/conversation/composer-request';
import type { ChatId } from '@/conversation/types';
import type { CompanyReportFile, ProspectCompany } from '../data/company';

/** What a profile asks of whoever shows it; cards hand these on to the profile that opens in them. */
export interface CompanyProfileActions {
  /** In place of "追问". */
  followUpLabel?: string | undefined;
  /** The chat whose findings are shown. */
  selectedChatId?: ChatId | null | undefined;
  onOpenChatComposer?: ((request: ChatComposerRequest) => void) | undefined;
  onCustomizeEmail?: (() => void) | undefined;
  onOpenChatFactsTab?: ((chatId: ChatId) => void) | undefined;
  onOpenReportPreviewTab?: ((file: CompanyReportFile) => void) | undefined;
}

export interface CompanyBasicDetailProps extends CompanyProfileActions {
  /** May hold no more than id and name: until the rest is read, missing people are not "none". */
  company: ProspectCompany;
  onBackToChatFactsList?: (() => void) | undefined;
  loadReportMarkdown?: ((key: string) => Promise<string>) | undefined;
  /** These four do the work where nobody takes a `ChatComposerRequest`. */
  onAskFollowUp?: (() => void) | undefined;
  onOpenDeepResearch?: (() => void) | undefined;
  onFindSimilar?: (() => void) | undefined;
  /** Somebody else's: read from the shared chat, without the owner's actions. */
  readOnly?: boolean;
  disableOwnerActions?: boolean;
  /** Whoever shows it scrolls. */
  embedded?: boolean;
  hideAiAnalysis?: boolean;
  /** The element that scrolls, for whoever remembers how far. */
  scroller?: Ref<HTMLElement>;
  /** Opens the form elsewhere; without it the profile turns into the form. */
  onRequestEdit?: (() => void) | undefined;
  /** The press that asked for the form (`nextPress`): each begins it once, however long the tab keeps it. */
  initialEdit?: number | undefined;
  /** The press that asked for the AI analysis: it is brought into sight, once. */
  initialAnalysis?: number | undefined;
}

/** The profile in a tab, which chooses among the chats that looked at the company by itself. */
export interface CompanyDetailScopedContentProps extends Omit<
  CompanyBasicDetailProps,
  'selectedChatId' | 'onOpenChatFactsTab' | 'onBackToChatFactsList'
> {
  initialChatId: ChatId | null;
}

export interface TradeRecordsProps {
  /** As they came. */
  record: readonly unknown[];
}
/** A report over the page of a phone. */
export interface PhoneReportProps {
  file: CompanyReportFile;
  /** It came with a shared chat. */
  isShared: boolean;
  loadReportMarkdown?: ((key: string) => Promise<string>) | undefined;
  onClose: () => void;
}
