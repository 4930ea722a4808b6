import type { Ref } from 'react';
import type { ChatComposerRequest } from '@/conversation/composer-request';
import type { ChatId } from '@/conversation/types';
import type { CompanyReportFile, ProspectCompany } from '../data/company';

/** Callbacks and settings of a profile; cards pass them on to the profile that unfolds in them. */
export interface CompanyProfileActions {
  /** Replaces the label "追问". */
  followUpLabel?: string | undefined;
  /** The chat whose results are visible. */
  selectedChatId?: ChatId | null | undefined;
  onOpenChatComposer?: ((request: ChatComposerRequest) => void) | undefined;
  /** Writes a mail to the company if there is no `onOpenChatComposer`. */
  onCustomizeEmail?: (() => void) | undefined;
  onOpenAnalysisTab?: ((chatId: ChatId) => void) | undefined;
  onOpenReportPreviewTab?: ((file: CompanyReportFile) => void) | undefined;
}

export interface CompanyBasicDetailProps extends CompanyProfileActions {
  /** May contain only id and name: until the details are loaded, missing contacts do not mean "none". */
  company: ProspectCompany;
  onBackToAnalysisList?: (() => void) | undefined;
  /** Hides the owner's actions, and reads the company from the open shared chat, if any. */
  readOnly?: boolean;
  /** Only hides the owner's actions. */
  disableOwnerActions?: boolean;
  /** The next three are called for questions to the assistant if there is no `onOpenChatComposer`. */
  onAskFollowUp?: (() => void) | undefined;
  onOpenDeepResearch?: (() => void) | undefined;
  onFindSimilar?: (() => void) | undefined;
  /** The parent scrolls. */
  embedded?: boolean;
  hideAiAnalysis?: boolean;
  /** On phones, replaces the request to the service for a report; throws on failure. */
  loadReportMarkdown?: ((key: string) => Promise<string>) | undefined;
  /** The scrolling element, so that the parent can restore its position. */
  scroller?: Ref<HTMLElement>;
  /** Opens the form elsewhere; by default the form replaces the profile. */
  onRequestEdit?: (() => void) | undefined;
  /** Id of a request to open the form; each is handled once, also if the tab stays open. */
  editRequestId?: number | undefined;
  /** Id of a request to scroll to the AI analysis; each is handled once. */
  analysisRequestId?: number | undefined;
}

/** The profile in a tab; it manages the selected chat itself. */
export interface CompanyDetailScopedContentProps extends Omit<
  CompanyBasicDetailProps,
  'selectedChatId' | 'onOpenAnalysisTab' | 'onBackToAnalysisList'
> {
  initialChatId: ChatId | null;
}

export interface TradeRecordsProps {
  /** As sent by the service. */
  records: readonly unknown[];
}
/** A report in a bottom sheet on phones. */
export interface PhoneReportProps {
  file: CompanyReportFile;
  /** The report belongs to a shared chat. */
  isShared: boolean;
  loadReportMarkdown?: ((key: string) => Promise<string>) | undefined;
  onClose: () => void;
}
