import { createContext, useContext } from 'react';
import { useStore } from 'zustand';
import type { PoolTier } from '@/agents/calls/agents';
import type { QuickStart } from './create-quick-start';
import type { QuickStartLayout } from './layout';
import type { QuickStartState } from './state';
import type { QuickStartSources } from './use-quick-start';

/** What every part of the quick start is drawn from. */
export interface QuickStartPlace {
  quickStart: QuickStart;
  sources: QuickStartSources;
  tier: PoolTier | null;
  layout: QuickStartLayout;
  goAcquire: () => void;
  openMailboxes: () => void;
  openScope: () => void;
  manageSeaGroups: () => void;
}
export const QuickStartContext = createContext<QuickStartPlace | null>(null);

export function useQuickStartPlace(): QuickStartPlace {
  const place = useContext(QuickStartContext);
  if (!place) throw new Error('only in the quick start');
  return place;
}
export const useQuickStartState = <Value>(select: (state: QuickStartState) => Value): Value =>
  useStore(useQuickStartPlace().quickStart.store, select);
