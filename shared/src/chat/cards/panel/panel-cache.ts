import { getGlobalStorageManager } from '@/core/storage';
import { PANEL_KEY_PREFIX } from '@/conversation/messages/stored-messages';
import type { StoredPanel } from './panel-state';
import { snapshotFromTab, tabFromSnapshot, type TabSnapshot } from './tabs';

const STORAGE_OPTIONS = { namespace: 'chat', type: 'local' } as const;
const cacheNameOf = (chatId: number): string => `${PANEL_KEY_PREFIX}${chatId}`;

interface PanelSnapshot {
  tabs: TabSnapshot[];
  activeKey: string;
  sidebarOpen: boolean;
  closedByUser: boolean;
}

export const snapshotFromPanel = ({ tabs, activeKey, isOpen, closedByUser }: StoredPanel): PanelSnapshot => ({
  tabs: tabs.map(snapshotFromTab),
  activeKey,
  sidebarOpen: isOpen,
  closedByUser: !isOpen && closedByUser,
});

/** Tolerates entries of earlier versions and damaged ones. */
export function panelFromSnapshot(stored: Partial<PanelSnapshot> | null, chatId: number): StoredPanel | null {
  if (!stored) return null;
  const tabs = Array.isArray(stored.tabs) ? stored.tabs : [];
  return {
    tabs: tabs
      .filter((tab) => typeof tab?.key === 'string' && typeof tab.label === 'string')
      .flatMap((tab) => tabFromSnapshot(tab, chatId) ?? []),
    activeKey: stored.activeKey ?? '',
    isOpen: stored.sidebarOpen === true,
    closedByUser: stored.closedByUser === true,
  };
}

/** Writes are queued, so that an older state cannot overwrite a newer one, and reads wait for pending writes. */
let pendingWrite: Promise<void> = Promise.resolve();

export async function loadStoredPanel(chatId: number): Promise<StoredPanel | null> {
  await pendingWrite;
  try {
    return panelFromSnapshot(
      await getGlobalStorageManager().get<PanelSnapshot>(cacheNameOf(chatId), STORAGE_OPTIONS),
      chatId,
    );
  } catch (error) {
    console.error('[chatCardSidebarCache] Failed to load:', error);
    return null;
  }
}

export function saveStoredPanel(chatId: number, panel: StoredPanel): void {
  const stored = snapshotFromPanel(panel);
  pendingWrite = pendingWrite
    .then(() => getGlobalStorageManager().set(cacheNameOf(chatId), stored, STORAGE_OPTIONS))
    .catch((error: unknown) => console.error('[chatCardSidebarCache] Failed to save:', error));
}
