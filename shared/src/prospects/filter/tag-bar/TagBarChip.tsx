import { Building2 } from 'lucide-react';
import { classes } from '@/design/controls/style';
import { formatCount } from '@/platform/format-count';
import type { ProspectTag } from '../../data/tag';
import { getTagPillAppearance, isSystemTag } from '../../rules/tags';
import { ColorBar } from '../sections/ColorBar';
import type { TagSelectorProps } from './props';
import styles from './tag-bar.module.css';

interface TagBarChipProps extends Pick<
  TagSelectorProps,
  'activeFilterTagId' | 'onSelectFilter' | 'tagCounts'
> {
  tag: ProspectTag | 'all';
}

/** Selects a tag, or deselects the active one. */
export function TagBarChip(props: TagBarChipProps) {
  const { activeFilterTagId, onSelectFilter, tagCounts } = props;
  const tag = props.tag === 'all' ? undefined : props.tag;
  const isActive = activeFilterTagId === (tag?.id ?? null);
  const isSystem = tag !== undefined && isSystemTag(tag);
  const count = tagCounts && (tag ? (tagCounts.byTagId.get(tag.id) ?? 0) : tagCounts.all);
  return (
    <button
      type="button"
      className={classes(styles.chip, tag ? (isSystem ? styles.system : styles.custom) : styles.all)}
      style={isSystem && isActive ? getTagPillAppearance(tag) : undefined}
      aria-pressed={isActive}
      title={tag?.name}
      onClick={() => onSelectFilter(tag && !isActive ? tag.id : null)}
    >
      {tag ? <ColorBar color={tag.color} /> : <Building2 size={16} aria-hidden />}
      <span>{tag?.name ?? '全部潜客'}</span>
      {count === null ? null : <b>{formatCount(count)}</b>}
    </button>
  );
}
