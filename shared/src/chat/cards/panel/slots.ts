import { defineSlot } from '@/platform/slots';
import type { ProspectCompany } from '@/prospects/company';
import type { ComposerRequest } from '../../window/slots';
import { PlainAgentEditor } from './contents/PlainAgentEditor';
import { PlainCompanyDetail } from './contents/PlainCompanyDetail';
import { PlainProspectList } from './contents/PlainProspectList';
import { ReportReader } from './contents/ReportReader';

/** What stands in the panel's tabs. The domains that own these things bring their own with `fill`. */
export interface ProspectListProps {
  cardId: number;
  chatId: number;
  /** A shared chat brings its companies with it; nothing may be loaded or changed there. */
  shared: readonly ProspectCompany[] | null;
  onOpenCompany(company: ProspectCompany): void;
  onOpenComposer(request: ComposerRequest): void;
}
export const ProspectListContent = defineSlot<ProspectListProps>('prospect list', PlainProspectList);

export interface CompanyDetailProps {
  companyId: number;
  /** What the tab was called; stands there until the company is known. */
  name: string;
  chatId: number;
  /** The chat whose analysis of the company is asked for. */
  analysisChatId: string | null;
  shared: readonly ProspectCompany[] | null;
  onOpenComposer(request: ComposerRequest): void;
  onOpenReport(report: { key: string; name: string; companyId: number }): void;
}
export const CompanyDetailContent = defineSlot<CompanyDetailProps>('company detail', PlainCompanyDetail);

export interface ReportReaderProps {
  title: string;
  /** Where the report is stored; empty while it is being written. */
  reportKey: string;
  /** The text as far as the answer has it; null when only the store knows it. */
  text: string | null;
  isWriting: boolean;
  mode: 'normal' | 'sharing';
  /** The text that was fetched, so that its answer can keep it. */
  onText(markdown: string): void;
}
export const ReportContent = defineSlot<ReportReaderProps>('report reader', ReportReader);

export interface AgentEditorProps {
  agentId: number;
  onClose(): void;
}
export const AgentEditor = defineSlot<AgentEditorProps>('agent editor', PlainAgentEditor);
