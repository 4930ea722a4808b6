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
  /** Filter from a link or a dashboard figure; counts as chosen by the user. */
  initialFilter: Partial<OutreachPoolFilter> | null;
  onOpenConfig: (agentId: number, options?: { focusField?: 'email_account' }) => void;
  onToggleAgent: (agentId: number, enabled: boolean) => Promise<boolean>;
  onOpenEmailSummaryRecords: (period: MetricsRange | null, agentId: number | null) => void;
  onOpenEmailRecords: (companyId: number, recordId: number | null, agentId: number) => void;
  onOpenProspectDetail: (member: OutreachPoolMember, agentId: number) => void;
  onAdjustPlan: (agentId: number, members: readonly OutreachPoolMember[], preset?: string) => void;
  onStartAcquire: (prompt: string) => void;
  acquireBusy: boolean;
  onSummaryAgentsChange: (agents: OutreachWorkbenchAgent[]) => void;
  onUnreadReplyCountChange: (count: number) => void;
}
