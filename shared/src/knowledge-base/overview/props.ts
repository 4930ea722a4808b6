import type { KbOverview, KbTask } from '../api/records';
import type { KbView } from '../view/address';

export interface KbOverviewPageProps {
  overview: KbOverview | null;
  host: string | null;
  displayName: string;
  readyDeliverables: number;
  running: boolean;
  task: KbTask | null;
  busy: boolean;
  /** The storage space is used up. */
  writesDisabled: boolean;
  onNavigate: (view: KbView) => void;
  onOpenPage: (path: string) => void;
  onOpenDeliverable: (slug: string) => void;
  onSupplement: () => void;
  onRebuild?: () => void;
  rebuildBlocked?: boolean;
  onOpenProgress: () => void;
  onRefresh: () => void;
  refreshing?: boolean;
  onRenameDisplayName?: (name: string) => Promise<{ ok: boolean; error?: string }>;
}
