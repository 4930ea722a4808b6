import { lazyPart } from '@/platform/lazy-part';
import { defineSlot } from '@/platform/slots';
import type { ProspectCompany } from '@/prospects/data/company';
import type { ChatId } from '@/conversation/types';
import type { ComposerRequest } from '../../window/slots';

/** What stands in the panel's tabs. The domains that own these things bring their own with `fill`. */
interface CompanyPlace {
  chatId: number;
  /** A shared chat brings its companies with it; nothing may be loaded or changed there. */
  shared: readonly ProspectCompany[] | null;
  onOpenComposer(request: ComposerRequest): void;
}

export interface ProspectListProps extends CompanyPlace {
  cardId: number;
  onOpenCompany(company: ProspectCompany, options?: { edit?: boolean }): void;
}
export const ProspectListContent = defineSlot<ProspectListProps>(
  'prospect list',
  lazyPart(async () => (await import('./contents/PlainProspectList')).PlainProspectList),
);

export interface ReportReaderProps {
  title: string;
  /** Where the report is stored; empty while it is being written. */
  reportKey: string;
  /** The text as far as the answer has it; null when only the store knows it. */
  text: string | null;
  isWriting: boolean;
  mode: 'normal' | 'sharing';
  /** The chat that wrote the report, where it is another than the one on show. */
  sourceChatId: ChatId | null;
  /** What the report calls itself, once its text is there. */
  onTitle(title: string): void;
  /** The text that was fetched, so that its answer can keep it. */
  onText(markdown: string): void;
}
export const ReportContent = defineSlot<ReportReaderProps>(
  'report reader',
  lazyPart(async () => (await import('./contents/ReportReader')).ReportReader),
);

export interface AgentEditorProps {
  agentId: number;
  onClose(): void;
}
export const AgentEditor = defineSlot<AgentEditorProps>(
  'agent editor',
  lazyPart(async () => (await import('./contents/PlainAgentEditor')).PlainAgentEditor),
);
