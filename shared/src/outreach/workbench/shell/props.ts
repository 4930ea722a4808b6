import type { CustomerTabItem } from '@/design/controls/tabs';
import type { OutreachDashboardDrill } from '../../model/dashboard';
import type { OutreachPoolMember } from '../../model/member';
import type { RecordsEntry } from '../../workbench-url';
import type { RevisionPreset } from './side-tab';

/** What the tabs of sent mails and of figures are both given. */
interface ResultsTabProps {
  /** None: all assistants. */
  agentIds: readonly number[];
  onAgentIdsChange: (ids: number[]) => void;
  /** Without an assistant the one in scope is taken. */
  onOpenProspectDetail: (companyId: number, name: string, agentId?: number | null) => void;
  onBackToWorkbench: () => void;
}
export interface OutreachEmailRecordsPanelProps extends ResultsTabProps {
  /** What to show first. Another record while the panel stands changes its filter. */
  entry: RecordsEntry;
  onUnreadReplyCountChange: (count: number) => void;
}
export interface OutreachDashboardV2ViewProps extends ResultsTabProps {
  /** Every figure that the dashboard cannot explain itself. */
  onDrill: (drill: OutreachDashboardDrill) => void;
  onScrollToY: (offset: number) => void;
}

export interface OutreachProspectOverviewProps {
  /** Null: the overview finds it. */
  agentId: number | null;
  /** As the board has it; from a figure only id and name. */
  member: OutreachPoolMember;
  initialTab?: string | undefined;
  initialRevisionPreset?: RevisionPreset | undefined;
  readOnly?: boolean;
  onOpenEmailRecords?: (companyId: number, recordId: number | null) => void;
}

export interface OutreachProspectSidebarProps {
  open: boolean;
  onClose: () => void;
  tabs: readonly CustomerTabItem[];
  activeTabKey: string | null;
  onActiveKeyChange: (key: string) => void;
  /** None left: the panel closes. */
  onTabsChange: (tabs: CustomerTabItem[]) => void;
  containerWidth: number;
  overlay?: boolean;
  overlayInset?: number;
}
