import { Settings } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { formatCount } from '@/platform/format-count';
import { isQuickFilterTag, sortTagsForDisplay } from '../../rules/tags';
import type { TagSelectorProps } from './props';
import styles from './tag-bar.module.css';

/** The tags and saved filters above the list. */
export function CustomerProspectFilterHeader(props: TagSelectorProps) {
  const {
    tags,
    activeFilterTagId,
    onSelectFilter,
    onPressManage,
    tagCounts,
    showManageButton = true,
  } = props;
  const sorted = sortTagsForDisplay(tags);
  const rows = [
    { title: '标签分组', tags: sorted.filter((tag) => !isQuickFilterTag(tag)) },
    { title: '快捷筛选', tags: sorted.filter(isQuickFilterTag) },
  ].filter((row) => row.tags.length);
  if (!rows.length && !showManageButton) return null;
  return (
    <div className={styles.header}>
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
        <Button size="small" tone="quiet" data-ends-row Icon={Settings} onClick={onPressManage}>
          管理标签/分组
        </Button>
      ) : null}
    </div>
  );
}
