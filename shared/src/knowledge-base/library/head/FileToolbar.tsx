import { LayoutGrid, List, RefreshCw, Star } from 'lucide-react';
import { Button, IconButton } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { ControlGroup } from '@/design/controls/group';
import { GeneralSelect } from '@/design/controls/select';
import { FILES_SEARCH_PLACEHOLDER } from '../../kit';
import { KIND_OPTIONS, SORT_OPTIONS, withSource } from '../filters';
import type { FileLibrary } from '../use-file-library';
import styles from './toolbar.module.css';

const VIEWS = [
  ['list', List, '列表视图'],
  ['grid', LayoutGrid, '网格视图'],
] as const;

/** Search, filters, sorting and view of the list. */
export function FileToolbar({ library }: { library: FileLibrary }) {
  const { filters, counts, view } = library;
  const count = counts?.favorite ?? '—';
  const isStarred = filters.favoriteOnly;
  return (
    <div className={styles['toolbar']}>
      <div className={styles['search']}>
        <GeneralSearchInput
          value={library.query}
          onChangeText={library.setQuery}
          onSubmitEditing={() => void library.refresh()}
          placeholder={FILES_SEARCH_PLACEHOLDER}
          loading={library.query !== '' && !library.isSettled}
          style={{ height: 40 }}
        />
      </div>
      {filters.source === 'kb' ? null : (
        <div className={styles['kind']}>
          <GeneralSelect
            name="筛选类型"
            value={filters.kind}
            options={KIND_OPTIONS}
            onChange={(kind) => library.changeFilters({ kind })}
          />
        </div>
      )}
      <Button
        Icon={Star}
        className={styles['star']}
        aria-pressed={isStarred}
        aria-label={isStarred ? `取消只看收藏（当前 ${count} 个）` : `只看收藏（${count} 个）`}
        onClick={() =>
          // Favourites are listed from all sources.
          library.changeFilters(
            isStarred ? { favoriteOnly: false } : { ...withSource(filters, 'all'), favoriteOnly: true },
          )
        }
      >
        收藏
        <span>{count}</span>
      </Button>
      <div className={styles['sort']}>
        <GeneralSelect
          name="排序"
          value={filters.sort}
          options={SORT_OPTIONS}
          onChange={(sort) => library.changeFilters({ sort })}
        />
      </div>
      <IconButton
        Icon={RefreshCw}
        label="刷新文件列表"
        className={styles['refresh']}
        aria-busy={library.refreshing || undefined}
        onClick={() => void library.refresh()}
      />
      <ControlGroup role="radiogroup" label="显示方式" className={styles['views']}>
        {VIEWS.map(([key, Icon, label]) => (
          <IconButton
            key={key}
            role="radio"
            Icon={Icon}
            label={label}
            aria-checked={key === view}
            onClick={() => library.setView(key)}
          />
        ))}
      </ControlGroup>
    </div>
  );
}
