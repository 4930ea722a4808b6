import { Checkbox } from '@/design/controls/checkbox';
import { ControlGroup } from '@/design/controls/group';
import type { ProspectTag } from '../../data/tag';
import { ColorBar } from '../../filter/sections/ColorBar';
import { ScrollBox } from '../ScrollBox';
import styles from '../dialogs.module.css';

interface TagTicksProps {
  tags: readonly ProspectTag[];
  isTicked: (id: number) => boolean;
  onToggle: (id: number) => void;
  /** How high the list may grow, in px. */
  most: number;
}

/** Tags to be ticked. */
export const TagTicks = ({ tags, isTicked, onToggle, most }: TagTicksProps) => (
  <ScrollBox most={most}>
    {tags.length ? (
      <ControlGroup role="group" label="标签">
        {tags.map(({ id, name, color }) => (
          <Checkbox
            key={id}
            className={styles.row}
            label={name}
            title={name}
            mark={<ColorBar color={color} reservesSpace={tags.some((tag) => tag.color)} />}
            checked={isTicked(id)}
            onChange={() => onToggle(id)}
          />
        ))}
      </ControlGroup>
    ) : (
      <p className={styles.none}>暂无标签</p>
    )}
  </ScrollBox>
);
