import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachWorkbenchAgent } from '../../model/workbench';
import type { WorkbenchEmptySurface } from '../model/empty-surface';

export interface OutreachWorkbenchTabHeaderProps {
  activeTab: string;
  onTabChange: (tab: string) => void;
  agents: readonly OutreachWorkbenchAgent[];
  unreadReplyCount?: number;
}
export interface OutreachPointsHoldBannerProps {
  /** Number of mails held for lack of points. */
  heldSteps: number;
  pointsBalance: number | null;
}

/** A missing handler hides its button. */
export interface OutreachWorkbenchAgentHeaderProps {
  agentId: number;
  name: string;
  avatarUrl?: string | null;
  /** Undefined until the store has loaded the assistant. */
  agent?: OutreachAssistant | undefined;
  /** Whether the assistant is running, according to the board. */
  enabled?: boolean;
  pendingApproval: number;
  readOnly?: boolean;
  /** The assistant is searching for companies. */
  planning?: boolean;
  workToggleBusy?: boolean;
  narrow?: boolean;
  stickyTop?: number;
  /** "all": one of several groups; "single": the only assistant shown. */
  mode: 'all' | 'single';
  collapsed?: boolean;
  onToggleCollapse?: () => void;
  onToggleWork?: () => void;
  onManualAdd?: () => void;
  onReplenish?: () => void;
  onOpenConfig?: () => void;
  onSelectScope?: () => void;
}
export interface OutreachWorkbenchEmptyPoolCardProps {
  mode: WorkbenchEmptySurface;
  prospectTotal?: number;
  targetProfile?: string;
  replenishBusy?: boolean;
  acquireBusy?: boolean;
  canEdit?: boolean;
  compact?: boolean;
  onClearFilters?: () => void;
  onManualAdd?: () => void;
  onReplenish?: () => void;
  onStartAcquire?: () => void;
}
export interface OutreachWorkbenchStatusEmptyProps {
  status: 'pending_approval' | 'in_progress' | 'paused';
  compact?: boolean;
}
export interface OutreachZeroPendingBannerProps {
  approvedCount?: number;
  compact?: boolean;
}
