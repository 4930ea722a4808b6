import { Building2 } from 'lucide-react';
import { classes } from '@/design/controls/style';
import { formatCount } from '@/platform/format-count';
import type { ProspectTag } from '../../data/tag';
import { getTagPillAppearance, isSystemTag } from '../../rules/tags';
import { ColorBar } from '../sections/ColorBar';
import styles from './tag-bar.module.css';

interface TagBarChipProps {
  /** Missing for "all prospects". */
  tag?: ProspectTag;
  /** Null until counted. */
  count: number | null;
  isActive: boolean;
  onPress?: () => void;
}

export function TagBarChip({ tag, count, isActive, onPress }: TagBarChipProps) {
  const isSystem = tag !== undefined && isSystemTag(tag);
  return (
    <button
      type="button"
      className={classes(styles.chip, tag ? (isSystem ? styles.system : styles.custom) : styles.all)}
      style={isSystem && isActive ? getTagPillAppearance(tag) : undefined}
      aria-pressed={isActive}
      title={tag?.name}
      onClick={onPress}
    >
      {tag ? <ColorBar color={tag.color} /> : <Building2 size={16} aria-hidden />}
      <span>{tag?.name ?? '全部潜客'}</span>
      {count === null ? null : <b>{formatCount(count)}</b>}
    </button>
  );
}
