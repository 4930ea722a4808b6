import { useState } from 'react';
import { useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { fetchEmptyChatContent, fetchEmptyChatTabContent } from './content';

const HOUR_MS = 3_600_000;
const FAILED = '内容加载失败，请稍后重试';

/**
 * The examples with their tabs. The next empty chat shows them at once, and reads them anew behind what it shows; so
 * does every change of the tab. A tab that could not be read says so alone.
 */
export function useEmptyChatContent() {
  const reading = useReading(['examples of an empty chat'], fetchEmptyChatContent, { forGuests: true });
  // Activities end: a chat that was left open overnight would still invite to them.
  useOnReturn(reading.retry, HOUR_MS);
  const { tabs = [], contents: read } = reading.data ?? {};
  const [contents, setContents] = useState(read ?? {});
  // A tab that cannot be read anew keeps what it shows.
  if (read && Object.keys(read).some((id) => read[id] !== contents[id]))
    setContents({ ...contents, ...read });
  const [chosen, setChosen] = useState('');
  const [asked, setAsked] = useState<string | null>(null);
  const activeTabId = (tabs.find(({ id }) => id === chosen) ?? tabs[0])?.id ?? '';
  const entries = contents[activeTabId];
  const isTabMissing = activeTabId !== '' && !entries;

  const refresh = async (id: string) => {
    setAsked(id);
    const answer = await fetchEmptyChatTabContent(id);
    setAsked((latest) => (latest === id ? null : latest));
    if (answer.error === undefined)
      reading.change((known) => ({ ...known, contents: { ...known.contents, [id]: answer.data } }));
    else console.error('[useEmptyChatContent] Background tab refresh failed:', answer.error);
  };
  return {
    tabs,
    activeTabId,
    setActiveTabId: (id: string) => {
      if (id === activeTabId) return;
      setChosen(id);
      void refresh(id);
    },
    isLoading: reading.isLoading || (isTabMissing && asked === activeTabId),
    error: isTabMissing || (!reading.data && reading.failure) ? FAILED : null,
    entries: entries ?? [],
    reload: () => void (isTabMissing ? refresh(activeTabId) : reading.retry()),
  };
}
