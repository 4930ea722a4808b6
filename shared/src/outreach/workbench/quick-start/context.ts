import { createContext, useContext } from 'react';
import { useStore } from 'zustand';
import type { PoolTier } from '@/agents/calls/agents';
import type { QuickStart } from './create-quick-start';
import type { QuickStartLayout } from './layout';
import type { QuickStartState } from './state';
import type { QuickStartSources } from './use-quick-start';

/** Shared by all components of the quick start. */
export interface QuickStartContextValue {
  quickStart: QuickStart;
  sources: QuickStartSources;
  tier: PoolTier | null;
  layout: QuickStartLayout;
  /** Opens the chat, where the user can search for companies. */
  goAcquire: () => void;
  openMailboxes: () => void;
  /** Opens the dialog that selects the companies to write to. */
  openScope: () => void;
  manageSeaGroups: () => void;
}
export const QuickStartContext = createContext<QuickStartContextValue | null>(null);

export function useQuickStartContext(): QuickStartContextValue {
  const context = useContext(QuickStartContext);
  if (!context) throw new Error('useQuickStartContext must be used within OutreachQuickStartFlow');
  return context;
}
export const useQuickStartState = <Value>(select: (state: QuickStartState) => Value): Value =>
  useStore(useQuickStartContext().quickStart.store, select);
