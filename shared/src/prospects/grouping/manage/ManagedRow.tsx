import { Pencil, Trash2 } from 'lucide-react';
import { IconButton } from '@/design/controls/button';
import { ColorBar } from '../../filter/sections/ColorBar';
import styles from '../dialogs.module.css';

interface ManagedRowProps {
  name: string;
  color?: string | null | undefined;
  /** Other rows have a colour. */
  isAmongColored?: boolean;
  badge?: string | undefined;
  onEdit: () => void;
  /** Missing if it cannot be deleted. */
  onDelete?: (() => void) | undefined;
}

/** An editable row of a tag or group. */
export const ManagedRow = ({ name, color, isAmongColored, badge, onEdit, onDelete }: ManagedRowProps) => (
  <li className={styles.entry}>
    <button type="button" className={styles.row} title={name} onClick={onEdit}>
      <ColorBar color={color} reservesSpace={isAmongColored} />
      <span>{name}</span>
      {badge ? <span className={styles.badge}>{badge}</span> : null}
      <Pencil size={16} className={styles.end} aria-hidden />
    </button>
    {onDelete ? <IconButton Icon={Trash2} label={`删除${name}`} onClick={onDelete} /> : null}
  </li>
);
