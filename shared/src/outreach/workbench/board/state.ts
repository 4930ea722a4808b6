import type { StoreApi } from 'zustand';
import type { FailedResult } from '@/core/http';
import type { OutreachTodayPlanData } from '../../model/daily-digest';
import type { OutreachPoolMember } from '../../model/member';
import type { StepDrafts } from '../drafts/step-drafts';
import type { BatchRun } from './batch-run';
import type { BoardData } from './board-data';
import type { BoardDialog } from './dialog';
import type { GroupPages } from './groups';
import type { OutreachWorkbenchViewProps } from './props';
import type { BoardQuery } from './query';

/** A company that disappeared under the pointer. A placeholder takes its place until the pointer moves away. */
export interface RemovedMember {
  /** Its `memberSelectionKey`. */
  key: string;
  /** It moved to a later page. */
  isOnLaterPage: boolean;
  agentId: number;
  name: string;
  height: number;
  /** Position among the companies of its assistant. */
  index: number;
}

export interface BoardState {
  query: BoardQuery;
  /** While a search loads, the query and pages of the companies that are still displayed. */
  previousView: { query: BoardQuery; pages: GroupPages } | null;
  /** Null until the first response. */
  data: BoardData | null;
  todayPlan: OutreachTodayPlanData | null;
  /** The last attempt to read the plan failed. */
  hasPlanFailed: boolean;
  /**
   * What the user waits for. "full": the data belongs to another query, or there is none; hides the list unless
   * `previousView` is set. "page": another page of the list, or the same one again.
   */
  load: 'full' | 'page' | null;
  /** Error of the user's last load. */
  failure: FailedResult | null;
  pages: GroupPages;
  /** Assistants whose requested page is loading. */
  loadingGroupIds: readonly number[];
  /** Order of the assistants while the list is frozen. */
  frozenOrder: readonly number[] | null;
  removedMember: RemovedMember | null;
  selected: ReadonlyMap<string, OutreachPoolMember>;
  isSelectingAll: boolean;
  /** How many more companies "select all" found than the list's `selectableTotal`; may be negative. */
  selectableTotalCorrection: number;
  /** Key of the running action, see `busy-key.ts`. */
  busyKey: string;
  dialog: BoardDialog | null;
}

/** The props that the board's operations read when needed. */
export interface WorkbenchProps extends Pick<
  OutreachWorkbenchViewProps,
  'agents' | 'onOpenEmailRecords' | 'onOpenProspectDetail' | 'onAdjustPlan' | 'onUnreadReplyCountChange'
> {
  /** Whether the user may not operate this assistant. */
  isReadOnly: (agentId: number) => boolean;
  /** Reads the user's current edits to mails. */
  readDrafts: () => StepDrafts;
}

/** Dependencies shared by the board's operations. */
export interface Board {
  store: StoreApi<BoardState>;
  batch: StoreApi<BatchRun>;
  getProps: () => WorkbenchProps;
  /** Reloads everything after a change at the service. */
  refresh: () => Promise<void>;
  /** Shows the companies that match the text, or all. */
  search: (text: string) => void;
}

/** Key of the running action or batch. Cards are disabled while it is set. */
export const boardBusyKey = ({ store, batch }: Pick<Board, 'store' | 'batch'>): string =>
  batch.getState().busyKey || store.getState().busyKey;

export const nameOfAgent = ({ agents }: WorkbenchProps, agentId: number): string | null =>
  agents.find(({ id }) => id === agentId)?.name ?? null;
