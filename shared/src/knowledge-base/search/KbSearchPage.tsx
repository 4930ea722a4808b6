/*
 * Connects the search field, the scope tabs and the results. Typed text goes to the search
 * directly and to the address through onChangeQuery; a change of the address from outside flows
 * back into the field. Results are filtered by scope once more here, and failures are handed to
 * the parent together with a retry.
 */
import { useEffect, useState, type ReactNode } from 'react';
import { toUserMessage } from '@/core/errors';
import { GeneralSearchInput } from '@/design/controls/field';
import { FilterTabs } from '@/design/screen';
import { isTouchOnly } from '@/platform/platform';
import { useLatest } from '@/platform/use-latest';
import { KbButton, KbSkeletonStack, KbStateCard } from '../kit';
import { SEARCH_SCOPES, hitInScope, type SearchScope } from './hits';
import { KbSearchGap } from './KbSearchGap';
import { KbSearchHits } from './KbSearchHits';
import { SearchStart } from './SearchStart';
import styles from './search.module.css';
import { useSearch } from './use-search';

interface KbSearchPageProps {
  query: string;
  onChangeQuery: (query: string) => void;
  onOpenPage: (path: string) => void;
  /** Gets the document's path. */
  onOpenDeliverable: (path: string) => void;
  onError: (message: string | null, retry?: () => void) => void;
}

/** Searches pages, documents and images. */
export function KbSearchPage(props: KbSearchPageProps) {
  const { query: addressQuery, onChangeQuery, onOpenPage, onOpenDeliverable, onError } = props;
  // The address drops trailing spaces, which the field must keep while the user types.
  const [text, setText] = useState(addressQuery);
  // Remembers the last address seen, so that the field is only compared when the address changes.
  // Typing "MOQ " yields the address "MOQ": both trim to the same text and the field keeps its
  // space. Another address, such as "认证", replaces the text.
  const [lastQuery, setLastQuery] = useState(addressQuery);
  if (addressQuery !== lastQuery) {
    setLastQuery(addressQuery);
    if (addressQuery.trim() !== text.trim()) setText(addressQuery);
  }
  const changeText = (next: string) => {
    setText(next);
    onChangeQuery(next);
  };
  const [scope, setScope] = useState<SearchScope>('all');
  const { found, isSearching, failure, retry, searchNow } = useSearch(text, scope);
  const error = failure && toUserMessage(failure, { fallback: '搜索失败' }).message;
  // Keeps the newest callback out of the effect's dependencies. Otherwise a parent that passes a
  // new function on each render would be told again each time.
  const reportError = useLatest(onError);
  // Also runs without an error, which lets the parent clear an earlier message.
  useEffect(
    () => reportError.current(error, error ? () => void retry() : undefined),
    [error, retry, reportError],
  );

  const hits = found?.hits.filter(({ path }) => hitInScope(scope, path)) ?? [];
  // The order of the checks matters. An error only takes over the view if there are no earlier
  // results, and the skeleton only appears if there are no earlier hits. The gap is held back
  // until the search has finished, because an empty list may still fill.
  function renderResults(): ReactNode {
    if (error && !found)
      return (
        <KbStateCard
          icon="alert"
          title="搜索没有完成"
          description="这次请求没有返回结果，请按上方提示重试。"
        />
      );
    if (isSearching && !found?.hits.length)
      return (
        <div role="status" aria-label="搜索中…">
          <KbSkeletonStack rows={3} />
        </div>
      );
    if (!found) return <SearchStart onChoose={changeText} />;
    if (!isSearching && !hits.length)
      return <KbSearchGap query={found.query} scope={scope} onSearchAll={() => setScope('all')} />;
    // During a search this list can be empty, if the earlier hits all lie outside the chosen
    // scope.
    return (
      <KbSearchHits
        hits={hits}
        query={found.query}
        isSearching={isSearching}
        onOpen={(path) => (path.startsWith('/deliverables/') ? onOpenDeliverable : onOpenPage)(path)}
      />
    );
  }
  return (
    <div className={styles['search']}>
      <header>
        <h1>搜索你的企业知识</h1>
        <p>不用知道页面在哪，直接问一句你关心的事。</p>
      </header>
      <div className={styles['box']}>
        <GeneralSearchInput
          value={text}
          onChangeText={changeText}
          onSubmitEditing={searchNow}
          placeholder="例如：最小起订量是多少"
          // The search field in the top bar opens this view, so typing continues here.
          // oxlint-disable-next-line jsx-a11y/no-autofocus
          autoFocus={!isTouchOnly()}
          style={{ flex: 1, height: 44 }}
        />
        <KbButton label="搜索" variant="primary" style={{ height: 44 }} onPress={searchNow} />
      </div>
      <FilterTabs label="搜索范围" tabs={SEARCH_SCOPES} chosen={scope} onChoose={setScope} />
      {renderResults()}
    </div>
  );
}
