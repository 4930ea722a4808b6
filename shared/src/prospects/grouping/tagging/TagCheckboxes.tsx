import { Checkbox } from '@/design/controls/checkbox';
import { ControlGroup } from '@/design/controls/group';
import type { ProspectTag } from '../../data/tag';
import { ColorBar } from '../../filter/sections/ColorBar';
import { ScrollBox } from '../ScrollBox';
import styles from '../dialogs.module.css';
import { TagsFailure } from '../TagsFailure';
import { useTagsReading } from '../use-all-tags';

function NoTags() {
  const { state } = useTagsReading();
  if (state === 'failed') return <TagsFailure />;
  return <p className={styles.none}>{state === 'loading' ? '标签加载中…' : '暂无标签'}</p>;
}

interface TagCheckboxesProps {
  tags: readonly ProspectTag[];
  isSelected: (id: number) => boolean;
  onToggle: (id: number) => void;
  /** Maximum height in px. */
  maxHeight: number;
}

/** A list of tags with checkboxes. */
export const TagCheckboxes = ({ tags, isSelected, onToggle, maxHeight }: TagCheckboxesProps) => (
  <ScrollBox maxHeight={maxHeight}>
    {tags.length ? (
      <ControlGroup role="group" label="标签">
        {tags.map(({ id, name, color }) => (
          <Checkbox
            key={id}
            className={styles.row}
            label={name}
            title={name}
            mark={<ColorBar color={color} reservesSpace={tags.some((tag) => tag.color)} />}
            checked={isSelected(id)}
            onChange={() => onToggle(id)}
          />
        ))}
      </ControlGroup>
    ) : (
      <NoTags />
    )}
  </ScrollBox>
);
