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
import { ReadingPlace, type Lines } from './ReadingPlace';
import styles from './readers.module.css';

interface KbArticleProps extends Pick<ReaderProps, 'scrollRef' | 'onOpenPage' | 'onOpenDeliverable'> {
  path: string;
  /** Null while there is none. */
  text: string | null;
  assetUrls: KbPage['assetUrls'];
  /** What was read is older than it should be. */
  onRetry?: (() => unknown) | undefined;
  head: ReactNode;
  /** Stands in the place of the text while there is none. */
  instead: ReactNode;
  foot?: ReactNode;
  /** Stand below the contents, in one card with them. */
  notes?: ReactNode;
}

/** A text to read, its contents beside it. Mount it anew for another one. */
export function KbArticle(props: KbArticleProps) {
  const { path, text, assetUrls, scrollRef, onRetry, notes } = props;
  const [headings, setHeadings] = useState<readonly KbHeadingEntry[]>([]);
  const links = useKbMarkdownLinks(props);
  const renderAssetImage = useCallback(
    (picture: string, alt: string) => (
      <KbAssetImage
        path={picture}
        alt={alt}
        // The service names them without the first slash.
        remoteSrc={assetUrls?.[picture.slice(1)] ?? assetUrls?.[picture]}
        previewable
      />
    ),
    [assetUrls],
  );
  const inSight = useRef<Lines>([]);
  const article = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    if (scrollRef.current) scrollRef.current.scrollTop = 0;
    // What led here has gone with the text before: the keyboard goes on at the beginning of this one.
    if (document.activeElement === document.body) article.current?.focus({ preventScroll: true });
  }, [scrollRef]);

  return (
    <div className={styles['reader']}>
      <article data-reading ref={article} tabIndex={-1} onCopy={copySelected}>
        {props.head}
        {onRetry ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={onRetry} /> : null}
        {text === null ? (
          props.instead
        ) : (
          // Quotes are marked in these very elements: another text gets others.
          <div key={text} id="article-body" data-page={path}>
            <KbMarkdown
              markdown={text}
              onParsed={setHeadings}
              renderAssetImage={renderAssetImage}
              {...links}
            />
            <ReadingPlace column={scrollRef} kept={inSight} />
          </div>
        )}
        {props.foot}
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
  const { active, scrollToHeading } = useContents(scrollRef, useDrawnHeadings(scrollRef, headings));
  return (
    <nav aria-label="本页目录">
      <ContentsList headings={headings} active={active} onPress={scrollToHeading} fontSize={fontSize} />
    </nav>
  );
}

/** The n-th heading is the n-th entry: several may share a name, and with it their id. */
const useDrawnHeadings = (scroller: RefObject<HTMLElement | null>, headings: readonly KbHeadingEntry[]) =>
  useCallback(() => {
    const drawn = scroller.current?.querySelectorAll<HTMLElement>('#article-body [data-kb-heading]');
    return headings.map((_, at) => drawn?.[at]);
  }, [scroller, headings]);
