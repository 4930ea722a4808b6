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
  /** Mails that wait for points. */
  heldSteps: number;
  pointsBalance: number | null;
}

/** A missing operation hides its button. */
export interface OutreachWorkbenchAgentHeaderProps {
  agentId: number;
  name: string;
  avatarUrl?: string | null;
  /** Missing while the store does not know the assistant. */
  agent?: OutreachAssistant | undefined;
  /** Whether it works, as the board knows it. */
  enabled?: boolean;
  pendingApproval: number;
  readOnly?: boolean;
  /** Companies are being looked for. */
  planning?: boolean;
  workToggleBusy?: boolean;
  narrow?: boolean;
  stickyTop?: number;
  /** One among several, or the only one that is shown. */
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
