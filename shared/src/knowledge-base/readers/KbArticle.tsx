import { useCallback, useLayoutEffect, useRef, useState, type ReactNode, type RefObject } from 'react';
import { ContentsList, useContents } from '@/design/controls/contents';
import { LoadFailure } from '@/design/controls/loading';
import { copySelected } from '@/design/markdown/copy-selection';
import type { KbPage } from '../api/records';
import { KbMarkdown } from '../markdown/KbMarkdown';
import { KbAssetImage } from '../markdown/pictures/KbAssetImage';
import type { KbHeadingEntry } from '../markdown/props';
import { useKbMarkdownLinks } from '../markdown/use-markdown-links';
import type { ReaderProps } from './props';
import { KeepScrollPosition, type Lines } from './KeepScrollPosition';
import styles from './readers.module.css';

interface KbArticleProps extends Pick<ReaderProps, 'scrollRef' | 'onOpenPage' | 'onOpenDeliverable'> {
  path: string;
  /** Null if there is none to show. */
  text: string | null;
  assetUrls: KbPage['assetUrls'];
  /** Set when reloading has failed and the text may be outdated. */
  onRetry?: (() => unknown) | undefined;
  header: ReactNode;
  /** Shown in place of the text while `text` is null. */
  placeholder: ReactNode;
  footer?: ReactNode;
  /** Shown below the table of contents, in the same card. */
  notes?: ReactNode;
}

/** A text with its table of contents. Use the path as `key`, so that each text has its own instance. */
export function KbArticle(props: KbArticleProps) {
  const { path, text, assetUrls, scrollRef, onRetry, notes } = props;
  const [headings, setHeadings] = useState<readonly KbHeadingEntry[]>([]);
  const links = useKbMarkdownLinks(props);
  const renderAssetImage = useCallback(
    (picture: string, alt: string) => (
      <KbAssetImage
        path={picture}
        alt={alt}
        // The service's paths usually have no leading slash.
        remoteSrc={assetUrls?.[picture.slice(1)] ?? assetUrls?.[picture]}
        previewable
      />
    ),
    [assetUrls],
  );
  /** Passes the scroll position from a text to its next version, which replaces all elements. */
  const visibleLines = useRef<Lines>([]);
  const article = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    if (scrollRef.current) scrollRef.current.scrollTop = 0;
    // The link that had the focus has disappeared with the previous text, so the new one takes the focus.
    if (document.activeElement === document.body) article.current?.focus({ preventScroll: true });
  }, [scrollRef]);

  return (
    <div className={styles['reader']}>
      <article data-select-all ref={article} tabIndex={-1} onCopy={copySelected}>
        {props.header}
        {onRetry ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={onRetry} /> : null}
        {text === null ? (
          props.placeholder
        ) : (
          // Editing marks quotes in these elements, so a changed text needs new ones.
          <div key={text} id="article-body" data-page={path}>
            <KbMarkdown
              markdown={text}
              onParsed={setHeadings}
              renderAssetImage={renderAssetImage}
              {...links}
            />
            <KeepScrollPosition column={scrollRef} saved={visibleLines} />
          </div>
        )}
        {props.footer}
      </article>
      {notes || headings.length ? (
        <aside className={styles['aside']} data-card={Boolean(notes) || undefined}>
          {text !== null && headings.length ? (
            <KbPageToc headings={headings} scrollRef={scrollRef} fontSize={notes ? 13 : 14} />
          ) : null}
          {notes}
        </aside>
      ) : null}
    </div>
  );
}

interface KbPageTocProps {
  headings: readonly KbHeadingEntry[];
  scrollRef: KbArticleProps['scrollRef'];
  fontSize: number;
}
function KbPageToc({ headings, scrollRef, fontSize }: KbPageTocProps) {
  const { active, scrollToHeading } = useContents(scrollRef, useHeadingElements(scrollRef, headings));
  return (
    <nav aria-label="本页目录">
      <ContentsList headings={headings} active={active} onPress={scrollToHeading} fontSize={fontSize} />
    </nav>
  );
}

/** Matches headings by index, since several can have the same text and id. */
const useHeadingElements = (scroller: RefObject<HTMLElement | null>, headings: readonly KbHeadingEntry[]) =>
  useCallback(() => {
    const elements = scroller.current?.querySelectorAll<HTMLElement>('#article-body [data-kb-heading]');
    return headings.map((_, index) => elements?.[index]);
  }, [scroller, headings]);
