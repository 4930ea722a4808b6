import { useCallback, useState } from 'react';
import { closingDiscardsEdits } from '@/core/forms/form-sessions';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from '@/platform/events';
import { resolveDefaultConfigSidebarWidth, resolveDefaultSidebarWidth } from '../../drawer/widths';
import { useOutreachStore } from '../../store';
import type { SideTab } from './side-tab';

interface Config {
  agentId: number;
  focusField: 'email_account' | null;
  /** A new number focuses the field again. */
  nonce: number;
}
interface Panels {
  /** At most one of them is open. */
  open: 'config' | 'side' | null;
  config: Config | null;
  tabs: readonly SideTab[];
  activeKey: string | null;
}

/** Lets the navigation sidebar collapse if there is not enough room. */
const announceRightPanel = (rightPanelWidth: number) =>
  emitCrossPlatformEvent('navigation:detailSidebarOpen', { rightPanelWidth });

/** State of the side panels: an assistant's settings, or tabs with company details and chats. */
export function useSidePanels(width: number) {
  const store = useOutreachStore();
  const [panels, setPanels] = useState<Panels>({ open: null, config: null, tabs: [], activeKey: null });
  /** Runs after the user has discarded the changes in the settings. */
  const [pendingAction, setPendingAction] = useState<(() => void) | null>(null);
  const configuredId = panels.open === 'config' ? panels.config?.agentId : undefined;

  /** Asks before an action that closes settings with unsaved changes. */
  const confirmUnsaved = useCallback(
    (action: () => void) => {
      const { editor } = store.getState();
      // Until the settings are loaded, the store holds those of another assistant, whose changes are kept.
      if (editor?.recordId === configuredId && closingDiscardsEdits(editor)) setPendingAction(() => action);
      else action();
    },
    [configuredId, store],
  );
  const openConfig = useCallback(
    (agentId: number, { focusField = null }: { focusField?: 'email_account' | null } = {}) => {
      const config = { agentId, focusField, nonce: Date.now() };
      if (configuredId === agentId) {
        // Stays open with its unsaved changes, and only focuses the field again.
        setPanels((current) => ({ ...current, config }));
        return;
      }
      confirmUnsaved(() => {
        announceRightPanel(resolveDefaultConfigSidebarWidth(width));
        setPanels((current) => ({ ...current, open: 'config', config }));
      });
    },
    [configuredId, confirmUnsaved, width],
  );
  useCrossPlatformEvent('outreach:workbenchOpenConfig', ({ agentId, focusField }) => {
    if (agentId > 0) openConfig(agentId, { focusField: focusField === 'email_account' ? focusField : null });
  });

  // Closes everything that belongs to a deleted assistant.
  useCrossPlatformEvent('outreach:assistantDeleted', ({ agentId }) =>
    setPanels((current) => {
      const tabs = current.tabs.filter((tab) => tab.agentId !== agentId);
      const isOpenPanelGone = current.open === 'config' ? current.config?.agentId === agentId : !tabs.length;
      const isActiveTabKept = tabs.some(({ key }) => key === current.activeKey);
      return {
        ...current,
        tabs,
        open: isOpenPanelGone ? null : current.open,
        activeKey: isActiveTabKept ? current.activeKey : (tabs.at(-1)?.key ?? null),
      };
    }),
  );

  /**
   * Opens a tab. A tab that is open already keeps its state unless `replace` is set. Callers ask with `confirmUnsaved` first,
   * because opening a chat changes more than the panels.
   */
  const showTab = useCallback(
    (tab: SideTab, { replace = false } = {}) => {
      announceRightPanel(resolveDefaultSidebarWidth(width));
      setPanels((current) => {
        const isOpen = current.tabs.some(({ key }) => key === tab.key);
        const tabs = isOpen
          ? current.tabs.map((one) => (one.key === tab.key && replace ? tab : one))
          : [...current.tabs, tab];
        return { ...current, open: 'side', tabs, activeKey: tab.key };
      });
    },
    [width],
  );

  return {
    ...panels,
    confirmUnsaved,
    openConfig,
    showTab,
    close: useCallback(() => setPanels((current) => ({ ...current, open: null })), []),
    activate: useCallback((activeKey: string) => setPanels((current) => ({ ...current, activeKey })), []),
    /** Removes the tabs that the user has closed. The tab strip then calls `activate` if the active one is among them. */
    retainTabs: useCallback(
      (keys: readonly string[]) =>
        setPanels((current) => ({
          ...current,
          tabs: current.tabs.filter(({ key }) => keys.includes(key)),
          open: keys.length ? current.open : null,
        })),
      [],
    ),
    discard: {
      visible: pendingAction !== null,
      onKeep: () => setPendingAction(null),
      onDiscard: () => {
        setPendingAction(null);
        void store.getState().discardEdits();
        pendingAction?.();
      },
    },
  };
}
export type SidePanels = ReturnType<typeof useSidePanels>;
