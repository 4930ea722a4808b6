/*
 * Decides what the library shows in place of its list: a skeleton, a reason with a way out, or the
 * files themselves. The checks run from the strongest state to the weakest, and the first match
 * wins. Files that are already loaded survive an ordinary error and get a notice above them, but
 * not a loss of permission.
 */
import type { ReactNode } from 'react';
import { Checkbox } from '@/design/controls/checkbox';
import { LoadFailure } from '@/design/controls/loading';
import { KbButton, KbNoticeStrip, KbStateCard } from '../kit';
import { formatCount } from '../kit/file-formats';
import type { FileHandlers } from './file-actions';
import styles from './files.module.css';
import { FileGrid } from './list/FileGrid';
import { FileTable } from './list/FileTable';
import { isAllSelected } from './selection';
import type { FileLibrary } from './use-file-library';

interface FileListContentProps {
  library: FileLibrary;
  handlers: FileHandlers;
  activeUid: string | null;
  onToggleSelect: (uid: string) => void;
}

/** The list of files, with a notice if it may be outdated, or the reason why there is none. */
export function FileListContent({ library, handlers, activeUid, onToggleSelect }: FileListContentProps) {
  const { items, error, filters, query, view, isLoading, selection, retry } = library;
  const retryButton = <KbButton label="重试" onPress={retry} />;
  // Meanwhile `items` belong to the previous filters.
  if (isLoading) return <SkeletonList />;
  // Comes before the checks on `items`, so that files loaded earlier disappear as well when the
  // account may not see them.
  if (error?.kind === 'unauthorized')
    return (
      <KbStateCard
        tone="danger"
        icon="alert"
        title="没有查看这些文件的权限"
        description="这些文件属于其他账号，或你的登录状态已失效。切换回自己的账号后可以继续查看。"
        actions={retryButton}
      />
    );
  // Without files there is nothing to fall back on, so the error takes the whole area. A status of
  // 503 is appended as （状态 503）; a missing or zero status leaves the message alone.
  if (error && !items.length)
    return (
      <KbNoticeStrip
        text={error.status ? `${error.message}（状态 ${error.status}）` : error.message}
        action={<KbButton small label="重试" onPress={retry} />}
      />
    );
  // Reached only without an error, so an empty list here is a real result. A search of blanks
  // counts as no search.
  if (!items.length)
    return <EmptyState library={library} isStarred={filters.favoriteOnly} isSearch={query.trim() !== ''} />;

  // Shared by table and grid, so both views show the same selection and call the same handlers.
  const entries = { items, activeUid, handlers, selected: selection.uids, onToggleSelect };
  // An error at this point means that `items` come from an earlier load.
  const notice = error ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={retry} /> : null;
  if (view === 'list')
    return (
      <>
        {notice}
        <FileTable {...entries} onToggleSelectAll={library.toggleSelectAll} />
      </>
    );
  // The grid has no header row, so the count and the checkbox for selecting the page stand above
  // it.
  return (
    <>
      {notice}
      <div className={styles['gridHead']}>
        <strong>最近更新</strong>
        <span>{`${formatCount(library.total)} 个文件`}</span>
        <Checkbox
          label="全选本页"
          checked={isAllSelected(selection.uids, items)}
          onChange={library.toggleSelectAll}
        />
      </div>
      <FileGrid {...entries} />
    </>
  );
}

const stateCard = (title: string, description: string, actions?: ReactNode) => (
  <KbStateCard icon="file" {...{ title, description, actions }} />
);

/**
 * The favourites filter is tested before the search. With both active, the button removes the
 * filter first, and the search text stays.
 */
function EmptyState({
  library,
  isStarred,
  isSearch,
}: {
  library: FileLibrary;
  isStarred: boolean;
  isSearch: boolean;
}) {
  if (isStarred)
    return stateCard(
      '没有收藏的文件',
      '当前筛选范围内还没有收藏的文件；清除收藏筛选后可以浏览全部文件。',
      <KbButton label="清除收藏筛选" onPress={() => library.changeFilters({ favoriteOnly: false })} />,
    );
  return isSearch
    ? stateCard(
        '没有匹配的文件',
        '换个关键词，或清空搜索后再看当前范围。',
        <KbButton label="清空搜索" onPress={() => library.setQuery('')} />,
      )
    : stateCard('当前范围还没有文件', '如需新增内容，请通过企业档案整理流程补充。');
}

/**
 * Five grey rows with fixed sizes; the role and label tell screen readers that the files are being
 * read.
 */
const SkeletonList = () => (
  <div className={styles['placeholder']} role="status" aria-label="正在读取文件">
    {[0, 1, 2, 3, 4].map((row) => (
      <div key={row}>
        <i style={{ width: 32, height: 32 }} />
        <span>
          <i style={{ width: '42%' }} />
          <i style={{ width: '24%' }} />
        </span>
        <i style={{ width: 70 }} />
        <i style={{ width: 54 }} />
      </div>
    ))}
  </div>
);
