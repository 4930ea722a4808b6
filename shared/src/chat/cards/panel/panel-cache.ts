import { getGlobalStorageManager } from '@/core/storage';
import { PANEL_KEY_PREFIX } from '@/conversation/messages/stored-messages';
import type { ChatId } from '@/conversation/types';
import type { StoredPanel } from './panel-state';
import type { ChatCardSidebarTab } from './panel-tab';
import { parseReportKeyFromReportTabKey } from './tab-keys';

const STORAGE_OPTIONS = { namespace: 'chat', type: 'local' } as const;
const cacheNameOf = (chatId: ChatId): string => `${PANEL_KEY_PREFIX}${chatId}`;

/** A tab in storage. Its kind follows from the ids it has. */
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
interface ChatCardSidebarCache {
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
      return { key, label };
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

function tabFromSnapshot(stored: TabSnapshot, chatId: ChatId): ChatCardSidebarTab | null {
  const { key, label, chatCardId, companyBasicId: companyId, linkedChatId, fileId, messageId } = stored;
  const common = { key, label };
  if (chatCardId) return { ...common, kind: 'prospects', cardId: chatCardId };
  const customs = /^tendata-(.+)$/.exec(key)?.[1];
  if (customs) return { ...common, kind: 'customs', messageId: customs, chatId: Number(chatId) };
  if (companyId && linkedChatId) return { ...common, kind: 'analysis', companyId, chatId: linkedChatId };
  if (companyId && /^company-\d+$/.test(key)) return { ...common, kind: 'company', companyId };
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

export const buildCacheFromSidebarState = ({
  tabs,
  activeKey,
  isOpen,
  closedByUser,
}: StoredPanel): ChatCardSidebarCache => ({
  tabs: tabs.map(snapshotFromTab),
  activeKey,
  sidebarOpen: isOpen,
  closedByUser: !isOpen && closedByUser,
});

const restoreTabsFromSnapshots = (
  snapshots: readonly TabSnapshot[],
  chatId: ChatId,
): readonly ChatCardSidebarTab[] =>
  snapshots
    .filter((tab) => typeof tab?.key === 'string' && typeof tab.label === 'string')
    .flatMap((tab) => tabFromSnapshot(tab, chatId) ?? []);

/** Tolerates entries of earlier versions and damaged ones. */
export function readStoredPanel(
  stored: Partial<ChatCardSidebarCache> | null,
  chatId: ChatId,
): StoredPanel | null {
  if (!stored) return null;
  return {
    tabs: restoreTabsFromSnapshots(Array.isArray(stored.tabs) ? stored.tabs : [], chatId),
    activeKey: stored.activeKey ?? '',
    isOpen: stored.sidebarOpen === true,
    closedByUser: stored.closedByUser === true,
  };
}

/** Writes are queued, so that an older state cannot overwrite a newer one, and reads wait for pending writes. */
let pendingWrite: Promise<void> = Promise.resolve();

export async function loadChatCardSidebarCache(chatId: ChatId): Promise<StoredPanel | null> {
  await pendingWrite;
  try {
    return readStoredPanel(
      await getGlobalStorageManager().get<ChatCardSidebarCache>(cacheNameOf(chatId), STORAGE_OPTIONS),
      chatId,
    );
  } catch (error) {
    console.error('[chatCardSidebarCache] Failed to load:', error);
    return null;
  }
}

export function saveChatCardSidebarCache(chatId: ChatId, panel: StoredPanel): void {
  const stored = buildCacheFromSidebarState(panel);
  pendingWrite = pendingWrite
    .then(() => getGlobalStorageManager().set(cacheNameOf(chatId), stored, STORAGE_OPTIONS))
    .catch((error: unknown) => console.error('[chatCardSidebarCache] Failed to save:', error));
}
