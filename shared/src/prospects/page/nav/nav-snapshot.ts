import { useSyncExternalStore } from 'react';
import type { OutreachPoolEntry } from '../../grouping/props';
import type { ProspectSeaGroup } from '../../data/sea-group';

/** State and callbacks that the prospect page provides to the sidebar. */
export interface ProspectNavSnapshot {
  /** Null until counted. */
  allCount: number | null;
  activeFilterTagId: number | null;
  onSelectFilter: (tagId: number | null) => void;
  seaGroups: readonly ProspectSeaGroup[];
  activeSeaGroupId: number | null;
  onSelectSeaGroup: (id: number | null) => void;
  seaGroupsLoading: boolean;
  /** Only set if groups or pools failed to load. */
  onRetrySeaGroups?: (() => unknown) | undefined;
  onRetryOutreachPools?: (() => unknown) | undefined;
  outreachPools: readonly OutreachPoolEntry[];
  activeOutreachAgentId: number | null;
  onSelectOutreachPool: (id: number | null) => void;
  outreachPoolsLoading: boolean;
  /** Only set if the user can edit the groups. */
  onPressManage?: (() => void) | undefined;
  onPressAddSeaGroup?: (() => void) | undefined;
}

let snapshot: ProspectNavSnapshot | null = null;
const listeners = new Set<() => void>();

/** @param next null when the prospect page is closed */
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
