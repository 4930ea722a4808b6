import { Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { classes } from '@/design/controls/style';
import styles from '../dialogs.module.css';
import { ScrollBox } from '../ScrollBox';

interface ManagedListProps {
  note: string;
  addText: string;
  onAdd: () => void;
  /** Fills a page instead of a dialog. */
  isPage: boolean;
  children: ReactNode;
}

/** An editable list of tags or groups with an add button. */
export const ManagedList = ({ note, addText, onAdd, isPage, children }: ManagedListProps) => (
  <div className={classes(styles.managed, isPage && styles.page)}>
    <p className={styles.hint}>{note}</p>
    <ScrollBox maxHeight={isPage ? undefined : 368}>{children}</ScrollBox>
    <Button Icon={Plus} onClick={onAdd}>
      {addText}
    </Button>
  </div>
);
