import { Settings } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { Button } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { formatCount } from '@/platform/format-count';
import { isQuickFilterTag, sortTagsForDisplay } from '../../rules/tags';
import { useCustomerContext } from '../../store/store';
import type { TagSelectorProps } from './props';
import styles from './tag-bar.module.css';

const HEIGHT_KEY = 'sw.prospects.tag-rows-height';

/** Keeps the height of the last tag rows free until the tags are loaded, so that they do not push the list down. */
function useReservedHeight(tags: TagSelectorProps['tags']) {
  const box = useRef<HTMLDivElement>(null);
  const isLoading = useCustomerContext((state) => !state.tags.length && !state.areTagsRead);
  useEffect(() => {
    if (!isLoading) writeItemSync('localStorage', HEIGHT_KEY, String(box.current?.offsetHeight ?? 0));
  }, [isLoading, tags]);
  return { box, minHeight: isLoading ? Number(readItemSync('localStorage', HEIGHT_KEY)) : undefined };
}

/** The tags and saved filters above the list of the prospects page. */
export function CustomerProspectFilterHeader(props: TagSelectorProps) {
  const {
    tags,
    activeFilterTagId,
    onSelectFilter,
    onPressManage,
    tagCounts,
    showManageButton = true,
  } = props;
  const { box, minHeight } = useReservedHeight(tags);
  const sorted = sortTagsForDisplay(tags);
  const rows = [
    { title: '标签分组', tags: sorted.filter((tag) => !isQuickFilterTag(tag)) },
    { title: '快捷筛选', tags: sorted.filter(isQuickFilterTag) },
  ].filter((row) => row.tags.length);
  if (!rows.length && !showManageButton) return null;
  return (
    <div ref={box} className={styles.header} style={{ minHeight }}>
      <div className={styles.rows}>
        {rows.map((row) => (
          <div key={row.title} className={styles.labelled}>
            <span className={styles.rowTitle}>{row.title}</span>
            <ControlGroup label={row.title} className={styles.wrapped}>
              {row.tags.map(({ id, name }) => (
                <button
                  key={id}
                  type="button"
                  className={styles.chip}
                  aria-pressed={id === activeFilterTagId}
                  title={name}
                  onClick={() => onSelectFilter(id)}
                >
                  <span>{name}</span>
                  {tagCounts ? <b>{formatCount(tagCounts.byTagId.get(id) ?? 0)}</b> : null}
                </button>
              ))}
            </ControlGroup>
          </div>
        ))}
      </div>
      {showManageButton ? (
        <Button size="small" tone="quiet" data-flush-right Icon={Settings} onClick={onPressManage}>
          管理标签/分组
        </Button>
      ) : null}
    </div>
  );
}
