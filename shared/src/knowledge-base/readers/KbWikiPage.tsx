/*
 * Shows the directory or one page, depending on pagePath. For a page, the result of useKbPage is
 * turned into title, text and placeholder for KbArticle, while nav supplies the folder, a title to
 * use during loading and the neighbouring pages. The title is also reported to the parent through
 * onTitleChange.
 */
import { useEffect, useRef } from 'react';
import { toUserMessage } from '@/core/errors';
import type { KbPage } from '../api/records';
import { KbButton, KbIcon, KbSkeleton } from '../kit';
import { fmtCount, fmtMonthDay } from '../kit/text-formats';
import { markdownSize, stripLeadingTitle } from '../markdown/measures';
import { KbVersionHistory } from '../shared-parts';
import { folderTitleOf } from '../view/tree';
import { KbArticle } from './KbArticle';
import { NextPages } from './NextPages';
import { PageSources } from './PageSources';
import type { KbWikiPageProps } from './props';
import styles from './readers.module.css';
import { useKbPage } from './use-kb-page';
import { WikiIndex } from './WikiIndex';

/** The open page, or the directory if none is open. */
export function KbWikiPage({ pagePath, ...props }: KbWikiPageProps) {
  // Lives here because WikiIndex unmounts while a page is open. The index writes its position into
  // the ref before opening a page and reads it when it is mounted again.
  const indexScrollTop = useRef(0);
  // The key gives each page its own instance, which KbArticle requires, so that headings and
  // scroll position do not carry over.
  return pagePath ? (
    <WikiPage key={pagePath} pagePath={pagePath} {...props} />
  ) : (
    <WikiIndex scrollTopRef={indexScrollTop} {...props} />
  );
}

function WikiPage(props: KbWikiPageProps & { pagePath: string }) {
  const { nav, pagePath, refreshToken, onOpenPage, onTitleChange } = props;
  const { data, failure, retry } = useKbPage(pagePath, refreshToken);
  const entry = nav.find(({ path }) => path === pagePath);
  const folder = folderTitleOf(nav, pagePath);
  // Only a failure without data replaces the page. After a failed reload the old data is still
  // there, so title and text stay; a 404 counts as an error because useKbPage then drops the data.
  const error = data || !failure ? null : toUserMessage(failure, { fallback: '页面读取失败' }).message;
  const loadedTitle = data ? data.title || pagePath : '';
  // While loading, the heading falls back to the title in nav, then to the path, but the parent is
  // sent '' until there is a loaded title or an error.
  const title = error ?? (loadedTitle || entry?.title || pagePath);
  useEffect(() => onTitleChange(error ?? loadedTitle), [error, loadedTitle, onTitleChange]);
  // Kept apart from the effect above: a cleanup there would also send '' between two titles of the
  // same page, not just on leaving it.
  useEffect(() => () => onTitleChange(''), [onTitleChange]);

  // Null means not loaded and shows the placeholder, whereas a loaded page without content gives
  // '' and counts as a text. The leading title is cut off because the header already shows one.
  const text = data ? stripLeadingTitle(data.content || data.markdown || '') : null;
  const sources = data?.sourceRows ?? [];
  return (
    <KbArticle
      {...props}
      path={pagePath}
      text={text}
      assetUrls={data?.assetUrls}
      onRetry={data && failure ? retry : undefined}
      header={
        <header className={styles['head']}>
          <div>
            {folder ? <p className={styles['kicker']}>{folder}</p> : null}
            <h1>{title}</h1>
            {data ? <Facts page={data} text={text ?? ''} /> : null}
          </div>
          <KbVersionHistory path={pagePath} onRestored={() => void retry()} />
        </header>
      }
      placeholder={
        error ? (
          <div>
            <KbButton label="重试" icon="refresh" onPress={retry} />
          </div>
        ) : (
          <div className={styles['waiting']} role="status" aria-label="正在读取页面">
            <KbSkeleton variant="title" />
            <KbSkeleton />
            <KbSkeleton variant="block" />
          </div>
        )
      }
      footer={
        <>
          <NextPages nav={nav} path={pagePath} onOpenPage={onOpenPage} />
          {sources.length ? <PageSources sources={sources} /> : null}
        </>
      }
    />
  );
}

function Facts({ page, text }: { page: KbPage; text: string }) {
  const { chars, minutes } = markdownSize(text);
  const updatedAt = page.metadata?.updatedAt;
  const sources = page.sourceRows?.length;
  return (
    <p className={styles['facts']}>
      {updatedAt ? (
        <span>
          <KbIcon name="clock" size={14} />
          更新于 {fmtMonthDay(updatedAt)}
        </span>
      ) : null}
      {sources ? <span>{sources} 处来源</span> : null}
      <span>约 {fmtCount(chars)} 字</span>
      <span>阅读 {minutes} 分钟</span>
    </p>
  );
}
