import type { CustomerTabItem } from '@/design/controls/tabs';
import type { OutreachDashboardDrill } from '../../model/dashboard';
import type { OutreachPoolMember } from '../../model/member';
import type { RecordsEntry } from '../../workbench-url';
import type { RevisionPreset } from './side-tab';

/** Props shared by the mail records tab and the dashboard tab. */
interface ResultsTabProps {
  /** Empty: all assistants. */
  agentIds: readonly number[];
  onAgentIdsChange: (ids: number[]) => void;
  /** `agentId` defaults to the selected assistant. */
  onOpenProspectDetail: (companyId: number, name: string, agentId?: number | null) => void;
  onBackToWorkbench: () => void;
}
export interface OutreachEmailRecordsPanelProps extends ResultsTabProps {
  /** Initial filter. A new object also changes the filter of an open panel, unless it is empty. */
  entry: RecordsEntry;
  onUnreadReplyCountChange: (count: number) => void;
}
export interface OutreachDashboardV2ViewProps extends ResultsTabProps {
  /** Opens the data behind a figure. */
  onDrill: (drill: OutreachDashboardDrill) => void;
  onScrollToY: (offset: number) => void;
}

export interface OutreachProspectOverviewProps {
  /** Null: the overview looks it up. */
  agentId: number | null;
  /** The board's record; from a dashboard figure only id and name. */
  member: OutreachPoolMember;
  initialTab?: string | undefined;
  initialRevisionPreset?: RevisionPreset | undefined;
  /** By default, the overview navigates to the mails itself. */
  onOpenEmailRecords?: (companyId: number, recordId: number | null) => void;
}

export interface OutreachProspectSidebarProps {
  open: boolean;
  onClose: () => void;
  tabs: readonly CustomerTabItem[];
  activeTabKey: string | null;
  onActiveKeyChange: (key: string) => void;
  /** The panel closes when no tab is left. */
  onTabsChange: (tabs: CustomerTabItem[]) => void;
  containerWidth: number;
  /** Above the page instead of beside it. */
  overlay?: boolean;
  overlayInset?: number;
}
