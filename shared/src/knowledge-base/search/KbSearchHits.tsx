/*
 * Lists search hits as buttons below a status line and ends with example questions. The parent
 * filters the hits and decides where a path leads; here each hit is only turned into a badge, a
 * readable path and snippet parts. The path is also the React key, so it must be unique within the
 * list.
 */
import { ControlGroup } from '@/design/controls/group';
import type { KbSearchHit } from '../api/records';
import { KbBadge, KbIcon } from '../kit';
import { humanizeKbSearchPath, searchHitMeta } from './hits';
import { SEARCH_EXAMPLES } from './SearchStart';
import styles from './search.module.css';
import { parseSearchSnippet } from './snippet';
import { MAX_HITS } from './use-search';

interface KbSearchHitsProps {
  hits: readonly KbSearchHit[];
  /** The query that the hits belong to. */
  query: string;
  /**
   * Changes only the status line; the hits given stay visible and can be opened during a new
   * search.
   */
  isSearching: boolean;
  onOpen: (path: string) => void;
}
/**
 * At MAX_HITS the count reads "只列出前", since there may be more matches than those listed.
 */
export const KbSearchHits = ({ hits, query, isSearching, onOpen }: KbSearchHitsProps) => (
  <>
    <p className={styles['count']} role="status">
      <span>
        {isSearching
          ? '搜索中…'
          : `${hits.length < MAX_HITS ? '找到' : '只列出前'} ${hits.length} 条与「${query}」相关的内容`}
      </span>
      <span>按相关度排序</span>
    </p>
    <ControlGroup role="group" label="搜索结果" className={styles['hits']}>
      {hits.map((hit) => (
        <Hit key={hit.path} hit={hit} onOpen={onOpen} />
      ))}
    </ControlGroup>
    <p className={styles['tip']}>
      <strong>试试这样问：</strong>
      {SEARCH_EXAMPLES.map((question) => `「${question}」`)}
    </p>
  </>
);

function Hit({ hit, onOpen }: { hit: KbSearchHit; onOpen: (path: string) => void }) {
  const { path, title, snippet } = hit;
  const { badge, tone, icon } = searchHitMeta(path);
  // Stands in for an empty title as well, in which case it appears on both lines.
  const readablePath = humanizeKbSearchPath(hit);
  // 'Our **MOQ** is 500' gives three parts: "Our", the highlighted "MOQ" and "is 500". A snippet
  // without text gives none, and its element is left out.
  const parts = parseSearchSnippet(snippet);
  return (
    <button type="button" className={styles['hit']} onClick={() => onOpen(path)}>
      <span className={styles['tile']}>
        <KbIcon name={icon} />
      </span>
      <span className={styles['text']}>
        <span className={styles['title']}>
          <strong className="sw-one-line">{title || readablePath}</strong>
          <KbBadge label={badge} tone={tone} />
        </span>
        <small className="sw-one-line">{readablePath}</small>
        {parts.length ? (
          <span className={styles['snippet']}>
            {parts.map(({ text, highlight, hasSpaceBefore }, index) => {
              // The space before a part is rendered outside the mark element, so the highlight
              // covers only the match.
              const content = highlight ? <mark>{text}</mark> : text;
              return (
                // Parts can have the same text.
                <span key={index}>
                  {hasSpaceBefore ? ' ' : null}
                  {content}
                </span>
              );
            })}
          </span>
        ) : null}
      </span>
      <KbIcon
        name={path.startsWith('/src/') ? 'arrow-up-right' : 'chevron-right'}
        size={16}
        color="var(--c-text-3)"
      />
    </button>
  );
}
