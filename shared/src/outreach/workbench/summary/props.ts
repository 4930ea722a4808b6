import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachDailyDigest } from '../../model/daily-digest';
import type { OutreachAssistantIdleReason } from '../../model/work-state';
import type { MetricsRange } from '../model/digest-window';

export interface OutreachDailySummaryCardProps {
  summary: OutreachDailyDigest;
  /** Null while all assistants are shown. */
  agent: OutreachAssistant | null;
  /** Resolves to false on failure. */
  onToggleAgent: (agentId: number, enabled: boolean) => Promise<boolean>;
  /** Only for the user's own assistant. */
  onEditSchedule?: (() => void) | undefined;
  /** The user may pause and resume the assistant. */
  canEditAgent: boolean;
  /** Shows the companies of a section of the plan; its key is the advice for them. */
  onFilterByAdvice: (advice: string) => void;
  onOpenEmailRecords: (range: MetricsRange | null) => void;
  /** The days that the metrics cover; by default calculated from the assistant's schedule. */
  metricsWindow?: MetricsRange | null;
  collapsible: boolean;
  collapsed: boolean;
  onToggleCollapsed: () => void;
  /** Shows a day without progress and plans in one line; has no effect if `collapsible`. */
  compactEmptySummary: boolean;
}
export interface OutreachIdleAssistantCardProps {
  agent: OutreachAssistant;
  workState: NonNullable<OutreachAssistantIdleReason>;
  onResume: (agentId: number, enabled: true) => Promise<boolean>;
  onEditSchedule: (() => void) | undefined;
  canEdit: boolean;
}
