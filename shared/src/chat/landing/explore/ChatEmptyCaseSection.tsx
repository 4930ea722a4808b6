import { ChevronsUp } from 'lucide-react';
import { useEffect } from 'react';
import { useEventTracking } from '@/core/tracking';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { CasePreviewItem } from '../../window/slots';
import { EventTrackingKeys, exploreLayoutKey, explorePreviewKey } from '../event-tracking-keys';
import { ChatEmptyCaseCard } from './ChatEmptyCaseCard';
import { ChatEmptyCaseCarousel } from './ChatEmptyCaseCarousel';
import { ChatEmptyContentTabs } from './ChatEmptyContentTabs';
import { ChatEmptyMediaCard } from './ChatEmptyMediaCard';
import styles from './explore.module.css';
import { mapCaseToPreviewItem } from './read-items';
import type { ExploreCaseCard, ExploreGridEntry } from './records';
import { useEmptyChatContent } from './use-empty-chat-content';

interface Props {
  isMobile: boolean;
  onCasePress(item: CasePreviewItem): void;
  onUrlPreview(link: { url: string; title: string }): void;
  /** Scrolls the examples into view. */
  onExplorePress?: (() => void) | undefined;
}

const HINT = (
  <>
    上滑探索更多澜策的可能
    <ChevronsUp size={14} aria-hidden />
  </>
);
const titleOf = (entry: ExploreGridEntry) =>
  entry.kind === 'banner' ? (entry.slides[0]?.title ?? '') : entry.item.title;

/** Examples and news as cards, in tabs. */
export function ChatEmptyCaseSection({ isMobile, onCasePress, onUrlPreview, onExplorePress }: Props) {
  const { tabs, activeTabId, setActiveTabId, isLoading, error, entries, reload } = useEmptyChatContent();
  const { trackEvent, trackLayoutEvent } = useEventTracking();
  const tab_id = activeTabId;

  useEffect(() => {
    for (const entry of isLoading || error ? [] : entries)
      trackLayoutEvent(`explore:${tab_id}:${entry.id}`, exploreLayoutKey(entry.kind), {
        id: entry.id,
        title: titleOf(entry),
        tab_id,
      });
  }, [isLoading, error, entries, tab_id, trackLayoutEvent]);

  const openCase = (item: ExploreCaseCard, trigger: 'card' | 'view_case') => {
    trackEvent(explorePreviewKey('case'), { id: item.id, title: item.title, tab_id, trigger });
    onCasePress(mapCaseToPreviewItem(item));
  };
  const reuse = ({ id, title, prompt }: ExploreCaseCard) => {
    trackEvent(EventTrackingKeys.EXPLORE_CASE_PROMPT_USE, { id, title, tab_id, source: 'card' });
    emitCrossPlatformEvent('setPrebuildPrompt', { prompt, revealComposer: true });
  };
  const renderEntry = (entry: ExploreGridEntry) => {
    if (entry.kind === 'case')
      return (
        <ChatEmptyCaseCard
          item={entry.item}
          isMobile={isMobile}
          onPress={() => openCase(entry.item, 'card')}
          onReuse={() => reuse(entry.item)}
          onViewCase={() => openCase(entry.item, 'view_case')}
        />
      );
    if (entry.kind === 'banner')
      return (
        <ChatEmptyCaseCarousel
          slides={entry.slides}
          onSlidePress={({ id, title, url }) => {
            trackEvent(explorePreviewKey('banner'), { id: entry.id, title, tab_id, slide_id: id });
            onUrlPreview({ url, title });
          }}
        />
      );
    const { id, title, url } = entry.item;
    return (
      <ChatEmptyMediaCard
        item={entry.item}
        onPress={() => {
          trackEvent(explorePreviewKey(entry.kind), { id, title, tab_id });
          onUrlPreview({ url, title });
        }}
      />
    );
  };

  return (
    <section className={styles.section} aria-label="案例与资讯">
      {onExplorePress ? (
        <button type="button" className={styles.hint} onClick={onExplorePress}>
          {HINT}
        </button>
      ) : (
        <p className={styles.hint}>{HINT}</p>
      )}
      <ChatEmptyContentTabs tabs={tabs} activeTabId={activeTabId} onChange={setActiveTabId} />
      {isLoading ? (
        <div className={styles.notice} role="status">
          <Spinner size={24} />
          正在加载内容...
        </div>
      ) : error ? (
        <div className={styles.notice} role="alert">
          {error}
          <Button size="small" onClick={reload}>
            点击重试
          </Button>
        </div>
      ) : entries.length ? (
        <ul className={styles.grid} data-phone={isMobile || undefined}>
          {entries.map((entry) => (
            <li key={`${entry.kind} ${entry.id}`}>{renderEntry(entry)}</li>
          ))}
        </ul>
      ) : (
        <p className={styles.none}>暂无内容</p>
      )}
    </section>
  );
}
