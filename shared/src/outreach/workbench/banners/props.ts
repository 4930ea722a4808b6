import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachWorkbenchAgent } from '../../model/workbench';
import type { WorkbenchEmptySurface } from '../model/empty-surface';

export interface OutreachWorkbenchTabHeaderProps {
  activeTab: string;
  onTabChange: (tab: string) => void;
  agents: readonly OutreachWorkbenchAgent[];
  unreadReplyCount: number;
}
export interface OutreachPointsHoldBannerProps {
  /** Number of mails held for lack of points. */
  heldSteps: number;
  pointsBalance: number | null;
}

export interface OutreachWorkbenchAgentHeaderProps {
  agentId: number;
  name: string;
  avatarUrl: string | null;
  /** Undefined until the store has loaded the assistant. */
  agent: OutreachAssistant | undefined;
  /** Whether the assistant is running, according to the board. */
  enabled: boolean;
  pendingApproval: number;
  readOnly: boolean;
  /** The assistant is searching for companies. */
  planning: boolean;
  workToggleBusy: boolean;
  narrow: boolean;
  stickyTop: number;
  /** "all": one of several groups; "single": the only assistant shown. */
  mode: 'all' | 'single';
  collapsed?: boolean | undefined;
  /** Only for groups. */
  onToggleCollapse?: (() => void) | undefined;
  onToggleWork: () => void;
  onManualAdd: () => void;
  onReplenish: () => void;
  onOpenConfig: () => void;
  onSelectScope: () => void;
}
export interface OutreachWorkbenchEmptyPoolCardProps {
  mode: WorkbenchEmptySurface;
  prospectTotal: number;
  targetProfile: string | undefined;
  replenishBusy: boolean;
  acquireBusy: boolean;
  compact: boolean;
  onClearFilters: () => void;
  /** Missing if there is no assistant to which companies could be added. */
  onManualAdd?: (() => void) | undefined;
  onReplenish?: (() => void) | undefined;
  /** Missing for a colleague's assistant. */
  onStartAcquire?: (() => void) | undefined;
}
export interface OutreachWorkbenchStatusEmptyProps {
  status: 'pending_approval' | 'in_progress' | 'paused';
  compact: boolean;
}
export interface OutreachZeroPendingBannerProps {
  approvedCount: number;
  compact: boolean;
}
