import { useSyncExternalStore } from 'react';
import type { OutreachPoolEntry } from '../../grouping/props';
import type { ProspectSeaGroup } from '../../data/sea-group';

/** What the prospect page lets the sidebar show and choose. */
export interface ProspectNavSnapshot {
  /** Null: not counted yet. */
  allCount: number | null;
  activeFilterTagId: number | null;
  onSelectFilter: (tagId: number | null) => void;
  seaGroups: readonly ProspectSeaGroup[];
  activeSeaGroupId: number | null;
  onSelectSeaGroup: (id: number | null) => void;
  seaGroupsLoading: boolean;
  /** These two only after the groups or pools could not be read. */
  onRetrySeaGroups?: (() => unknown) | undefined;
  onRetryOutreachPools?: (() => unknown) | undefined;
  outreachPools: readonly OutreachPoolEntry[];
  activeOutreachAgentId: number | null;
  onSelectOutreachPool: (id: number | null) => void;
  outreachPoolsLoading: boolean;
  /** These two only where the user may change the groups. */
  onPressManage?: (() => void) | undefined;
  onPressAddSeaGroup?: (() => void) | undefined;
}

let snapshot: ProspectNavSnapshot | null = null;
const listeners = new Set<() => void>();

/** Null: no prospect page is on show. */
export function publishProspectNav(next: ProspectNavSnapshot | null): void {
  if (next === snapshot) return;
  snapshot = next;
  for (const listener of listeners) {
    try {
      listener();
    } catch (error) {
      console.error('[prospect-nav] listener failed:', error);
    }
  }
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
export const useProspectNav = (): ProspectNavSnapshot | null =>
  useSyncExternalStore(subscribe, () => snapshot);
