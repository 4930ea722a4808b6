import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachWorkbenchAgent } from '../../model/workbench';
import type { MetricsRange } from '../model/digest-window';
import type { OutreachPoolFilter } from '../model/pool-filter';

export interface OutreachWorkbenchViewProps {
  /** Null: all assistants. */
  selectedAgentId: number | null;
  onSelectAgentId: (id: number | null) => void;
  agents: readonly OutreachAssistant[];
  /** The company whose details are open. */
  selectedCompanyId: number | null;
  /** Filter from a link or a dashboard figure; counts as chosen by the user. Undefined: the default one; null: the last one. */
  initialFilter: Partial<OutreachPoolFilter> | null | undefined;
  /** Called when the search or filter changes. */
  onFilterChange: () => void;
  onOpenConfig: (agentId: number, options?: { focusField?: 'email_account' }) => void;
  onToggleAgent: (agentId: number, enabled: boolean) => Promise<boolean>;
  /** Opens the mails of a period, from the daily summary. Null: all days, all assistants. */
  onOpenEmailSummaryRecords: (period: MetricsRange | null, agentId: number | null) => void;
  onOpenEmailRecords: (companyId: number, recordId: number | null, agentId: number) => void;
  onOpenProspectDetail: (member: OutreachPoolMember, agentId: number) => void;
  /** Opens a chat with the assistant about the companies' plans. `preset` is the text to start with. */
  onAdjustPlan: (agentId: number, members: readonly OutreachPoolMember[], preset?: string) => void;
  /** Searches for new customers in a chat with the assistant. */
  onStartAcquire: (prompt: string) => void;
  /** Such a search is starting or running. */
  acquireBusy: boolean;
  /** Reports the assistants with their numbers of companies awaiting approval, which the tabs show. */
  onSummaryAgentsChange: (agents: OutreachWorkbenchAgent[]) => void;
  onUnreadReplyCountChange: (count: number) => void;
}
