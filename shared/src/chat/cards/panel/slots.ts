import { lazyPart } from '@/platform/lazy-part';
import { defineSlot } from '@/platform/slots';
import type { ProspectCompany } from '@/prospects/data/company';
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

export interface AgentEditorProps {
  agentId: number;
  onClose(): void;
}
export const AgentEditor = defineSlot<AgentEditorProps>(
  'agent editor',
  lazyPart(async () => (await import('./contents/PlainAgentEditor')).PlainAgentEditor),
);
