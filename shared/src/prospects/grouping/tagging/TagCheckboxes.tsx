import { Checkbox } from '@/design/controls/checkbox';
import { ControlGroup } from '@/design/controls/group';
import type { ProspectTag } from '../../data/tag';
import { ColorBar } from '../../filter/sections/ColorBar';
import { ScrollBox } from '../ScrollBox';
import styles from '../dialogs.module.css';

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
      <p className={styles.none}>暂无标签</p>
    )}
  </ScrollBox>
);
