import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachWorkbenchAgent } from '../../model/workbench';
import type { OutreachWorkbenchTab } from '../../workbench-url';

export interface OutreachWorkbenchTabHeaderProps {
  activeTab: OutreachWorkbenchTab;
  onTabChange: (tab: OutreachWorkbenchTab) => void;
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
  /** Undefined if it was created elsewhere and is not in the store's list yet. */
  agent: OutreachAssistant | undefined;
  /** Whether the assistant is running, according to the board; only used without `agent`. */
  enabled: boolean;
  pendingApproval: number;
  readOnly: boolean;
  /** The assistant is searching for companies, planning or running a batch. */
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
  mode: 'filtered_empty' | 'planning' | 'empty_with_prospects' | 'empty_no_prospects';
  prospectTotal: number;
  targetProfile: string | undefined;
  replenishBusy: boolean;
  acquireBusy: boolean;
  compact: boolean;
  onClearFilters: () => void;
  /** Missing if there is no assistant to which companies could be added. */
  onManualAdd: (() => void) | undefined;
  onReplenish: (() => void) | undefined;
  /** Missing for a colleague's assistant. */
  onStartAcquire: (() => void) | undefined;
}
export interface OutreachWorkbenchStatusEmptyProps {
  status: 'pending_approval' | 'in_progress' | 'paused';
  compact: boolean;
}
export interface OutreachZeroPendingBannerProps {
  approvedCount: number;
  compact: boolean;
}
