import { useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { fetchEmptyChatContent, fetchEmptyChatTabContent } from './content';

const HOUR_MS = 3_600_000;
const FAILED = '内容加载失败，请稍后重试';

/**
 * Loads the examples and their tabs. The data is cached: the next empty chat shows it at once and reloads in
 * the background, and so does each change of the tab. A failure is shown only in the tab concerned.
 */
export function useEmptyChatContent() {
  const reading = useReading(['examples of an empty chat'], fetchEmptyChatContent, { forGuests: true });
  // Reloads after an hour, because activities end while a chat stays open.
  useOnReturn(reading.retry, HOUR_MS);
  const { tabs = [], contents: loadedContents } = loadedData(reading) ?? {};
  const [contents, setContents] = useState(loadedContents ?? {});
  // Keeps the old content of a tab that failed to reload.
  if (loadedContents && Object.keys(loadedContents).some((id) => loadedContents[id] !== contents[id]))
    setContents({ ...contents, ...loadedContents });
  const [selectedTabId, setSelectedTabId] = useState('');
  const [loadingTabId, setLoadingTabId] = useState<string | null>(null);
  const activeTabId = (tabs.find(({ id }) => id === selectedTabId) ?? tabs[0])?.id ?? '';
  const entries = contents[activeTabId];
  const isTabMissing = activeTabId !== '' && !entries;

  const refresh = async (id: string) => {
    setLoadingTabId(id);
    const response = await fetchEmptyChatTabContent(id);
    setLoadingTabId((latest) => (latest === id ? null : latest));
    if (response.error === undefined)
      reading.change((current) => ({ ...current, contents: { ...current.contents, [id]: response.data } }));
    else console.error('[useEmptyChatContent] Background tab refresh failed:', response.error);
  };
  return {
    tabs,
    activeTabId,
    setActiveTabId: (id: string) => {
      if (id === activeTabId) return;
      setSelectedTabId(id);
      void refresh(id);
    },
    isLoading: reading.isLoading || (isTabMissing && loadingTabId === activeTabId),
    error: isTabMissing || (!loadedData(reading) && reading.failure) ? FAILED : null,
    entries: entries ?? [],
    reload: () => void (isTabMissing ? refresh(activeTabId) : reading.retry()),
  };
}
