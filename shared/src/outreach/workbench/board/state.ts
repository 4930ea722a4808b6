import type { StoreApi } from 'zustand';
import type { FailedResult } from '@/core/http';
import type { OutreachTodayPlanData } from '../../model/daily-digest';
import type { OutreachPoolMember } from '../../model/member';
import type { BatchRun } from './batch-run';
import type { BoardData } from './answer';
import type { BoardDialog } from './dialog';
import type { GroupPages } from './groups';
import type { OutreachWorkbenchViewProps } from './props';
import type { BoardQuery } from './query';

/** A company that has left the list under the pointer: its place stays until the pointer goes. */
export interface LeftMember {
  /** It is still there, on a later page. */
  isFurtherDown: boolean;
  agentId: number;
  name: string;
  height: number;
  /** How many companies of its assistant stand above it. */
  place: number;
}

export interface BoardState {
  query: BoardQuery;
  /** Null until the list has come once. */
  data: BoardData | null;
  todayPlan: OutreachTodayPlanData | null;
  /** "full": what is shown answers another question, or none. */
  load: 'full' | 'quiet' | null;
  /** Why the last full load brought nothing. */
  failure: FailedResult | null;
  pages: GroupPages;
  /** Assistants whose next page is on its way. */
  turning: readonly number[];
  /** The assistants as they stand, while nothing may move. */
  heldOrder: readonly number[] | null;
  left: LeftMember | null;
  selected: ReadonlyMap<string, OutreachPoolMember>;
  isSelectingAll: boolean;
  /** How many more could be chosen, when all were read, than the list tells. */
  unlistedSelectable: number;
  /** What is being done with one company, in the form of `busy-key.ts`. */
  busyKey: string;
  dialog: BoardDialog | null;
}

/** What the board knows of the world around it; asked when it is needed. */
export interface BoardHost extends Omit<OutreachWorkbenchViewProps, 'selectedAgentId' | 'initialFilter'> {
  /** A colleague's assistant. */
  isReadOnly: (agentId: number) => boolean;
}

/** What the operations of the board are made with. */
export interface Board {
  store: StoreApi<BoardState>;
  batch: StoreApi<BatchRun>;
  host: () => BoardHost;
  /** Reads everything again. What was asked before this moment no longer counts. */
  refresh: () => Promise<void>;
}

/** The board or a batch is at work: cards wait with their buttons. */
export const boardBusyKey = ({ store, batch }: Pick<Board, 'store' | 'batch'>): string =>
  batch.getState().busyKey || store.getState().busyKey;

export const nameOfAgent = ({ agents }: BoardHost, agentId: number): string | null =>
  agents.find(({ id }) => id === agentId)?.name ?? null;
