import type { ProspectTag } from '../../data/tag';
import { ChipChoices } from './ChipChoices';
import styles from './sections.module.css';

interface TagChoicesProps {
  /** Tags that can be assigned to companies, in display order. */
  tags: readonly ProspectTag[];
  chosen: readonly number[];
  onChange: (tagIds: number[]) => void;
}

export const TagChoices = ({ tags, chosen, onChange }: TagChoicesProps) =>
  tags.length ? (
    <ChipChoices
      label="标签"
      choices={tags.map(({ id, name, color }) => ({ value: id, label: name, colorBar: color }))}
      chosen={chosen}
      onChange={onChange}
    />
  ) : (
    <span className={styles.none}>暂无可用标签</span>
  );
