import { useCallback, useState } from 'react';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from '@/platform/events';
import { resolveDefaultConfigSidebarWidth, resolveDefaultSidebarWidth } from '../../drawer/widths';
import { isFormDirty } from '../../state/unsaved';
import { useOutreachStore } from '../../store';
import type { SideTab } from './side-tab';

interface Config {
  agentId: number;
  focusField: 'email_account' | null;
  /** Another number asks for the focus again. */
  nonce: number;
}
interface Panels {
  /** At most one of the two is open. */
  open: 'config' | 'side' | null;
  config: Config | null;
  tabs: readonly SideTab[];
  activeKey: string | null;
}

/** The sidebar folds when there would be no room for both. */
const makeRoom = (rightPanelWidth: number) =>
  emitCrossPlatformEvent('navigation:detailSidebarOpen', { rightPanelWidth });

/** What stands beside the workbench: the settings of an assistant, or companies and talks in tabs. */
export function useSidePanels(width: number) {
  const store = useOutreachStore();
  const [panels, setPanels] = useState<Panels>({ open: null, config: null, tabs: [], activeKey: null });
  /** Waits until the user has given up the changes in the settings. */
  const [waiting, setWaiting] = useState<(() => void) | null>(null);
  const isConfigOpen = panels.open === 'config';

  /** Every way out of the settings asks first when something would be lost. */
  const unlessUnsaved = useCallback(
    (act: () => void) => {
      if (isConfigOpen && isFormDirty(store.getState().editor)) setWaiting(() => act);
      else act();
    },
    [isConfigOpen, store],
  );
  const openConfig = useCallback(
    (agentId: number, { focusField = null }: { focusField?: 'email_account' | null } = {}) => {
      const config = { agentId, focusField, nonce: Date.now() };
      if (isConfigOpen && panels.config?.agentId === agentId) {
        setPanels((now) => ({ ...now, config }));
        return;
      }
      unlessUnsaved(() => {
        makeRoom(resolveDefaultConfigSidebarWidth(width));
        setPanels((now) => ({ ...now, open: 'config', config }));
      });
    },
    [isConfigOpen, panels.config, unlessUnsaved, width],
  );
  useCrossPlatformEvent('outreach:workbenchOpenConfig', ({ agentId, focusField }) => {
    if (agentId > 0) openConfig(agentId, { focusField: focusField === 'email_account' ? focusField : null });
  });

  // What belongs to an assistant that has been deleted can neither be read again nor saved.
  useCrossPlatformEvent('outreach:assistantDeleted', ({ agentId }) =>
    setPanels((now) => {
      const tabs = now.tabs.filter((tab) => tab.agentId !== agentId);
      const isEmpty = now.open === 'config' ? now.config?.agentId === agentId : !tabs.length;
      const isActiveThere = tabs.some(({ key }) => key === now.activeKey);
      return {
        ...now,
        tabs,
        open: isEmpty ? null : now.open,
        activeKey: isActiveThere ? now.activeKey : (tabs.at(-1)?.key ?? null),
      };
    }),
  );

  /** A tab that is open already stays as it is, unless `anew` asks for another start. */
  const showTab = useCallback(
    (tab: SideTab, { anew = false } = {}) => {
      makeRoom(resolveDefaultSidebarWidth(width));
      setPanels((now) => {
        const isOpen = now.tabs.some(({ key }) => key === tab.key);
        const tabs = isOpen
          ? now.tabs.map((one) => (one.key === tab.key && anew ? tab : one))
          : [...now.tabs, tab];
        return { ...now, open: 'side', tabs, activeKey: tab.key };
      });
    },
    [width],
  );

  return {
    ...panels,
    unlessUnsaved,
    openConfig,
    showTab,
    close: useCallback(() => setPanels((now) => ({ ...now, open: null })), []),
    activate: useCallback((activeKey: string) => setPanels((now) => ({ ...now, activeKey })), []),
    keepTabs: useCallback(
      (keys: readonly string[]) =>
        setPanels((now) => ({
          ...now,
          tabs: now.tabs.filter(({ key }) => keys.includes(key)),
          open: keys.length ? now.open : null,
        })),
      [],
    ),
    discard: {
      visible: waiting !== null,
      onKeep: () => setWaiting(null),
      onDiscard: () => {
        setWaiting(null);
        store.getState().resetFormToSnapshot();
        waiting?.();
      },
    },
  };
}
export type SidePanels = ReturnType<typeof useSidePanels>;
