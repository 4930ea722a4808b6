import { getGlobalStorageManager } from '@/core/storage';
import { companyDetailTabKey } from '@/prospects/profile/tab-keys';
import { PANEL_KEY_PREFIX } from '@/conversation/messages/stored-messages';
import type { StoredPanel } from './panel-state';
import type { ChatCardSidebarTab } from './panel-tab';
import { parseReportKeyFromReportTabKey } from './tab-keys';

const STORAGE_OPTIONS = { namespace: 'chat', type: 'local' } as const;
const cacheNameOf = (chatId: number): string => `${PANEL_KEY_PREFIX}${chatId}`;

/** A tab in storage. Its kind follows from its key and from the ids it has. */
interface TabSnapshot {
  key: string;
  label: string;
  chatCardId?: number;
  companyBasicId?: number;
  linkedChatId?: string;
  fileId?: string;
  reportKey?: string;
  messageId?: string;
  sourceChatId?: string;
}
interface PanelSnapshot {
  tabs: TabSnapshot[];
  activeKey: string;
  sidebarOpen: boolean;
  closedByUser: boolean;
}

function snapshotFromTab(tab: ChatCardSidebarTab): TabSnapshot {
  const { key, label } = tab;
  switch (tab.kind) {
    case 'prospects':
      return { key, label, chatCardId: tab.cardId };
    case 'company':
      return { key, label, companyBasicId: tab.companyId };
    case 'analysis':
      return { key, label, companyBasicId: tab.companyId, linkedChatId: tab.chatId };
    case 'customs':
      return { key, label, sourceChatId: String(tab.chatId) };
    case 'report':
      return {
        key,
        label,
        ...(tab.reportKey && { reportKey: tab.reportKey }),
        ...(tab.messageId !== undefined && { messageId: String(tab.messageId) }),
        ...(tab.fileId && { fileId: tab.fileId }),
        ...(tab.companyId !== undefined && { companyBasicId: tab.companyId }),
        ...(tab.sourceChatId && { sourceChatId: tab.sourceChatId }),
      };
  }
}

function tabFromSnapshot(stored: TabSnapshot, chatId: number): ChatCardSidebarTab | null {
  const { key, label, chatCardId, companyBasicId: companyId, linkedChatId, fileId, messageId } = stored;
  const common = { key, label };
  if (chatCardId) return { ...common, kind: 'prospects', cardId: chatCardId };
  const customs = /^tendata-(.+)$/.exec(key)?.[1];
  if (customs)
    return { ...common, kind: 'customs', messageId: customs, chatId: Number(stored.sourceChatId ?? chatId) };
  if (companyId && linkedChatId) return { ...common, kind: 'analysis', companyId, chatId: linkedChatId };
  // Reports of a company have its id too, but another key.
  if (companyId && key === companyDetailTabKey(companyId)) return { ...common, kind: 'company', companyId };
  const reportKey = stored.reportKey || parseReportKeyFromReportTabKey(key);
  if (!reportKey && !messageId) return null;
  return {
    ...common,
    kind: 'report',
    ...(reportKey && { reportKey }),
    ...(messageId && { messageId }),
    ...(fileId && { fileId }),
    ...(companyId && { companyId }),
    ...(stored.sourceChatId && { sourceChatId: stored.sourceChatId }),
  };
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
