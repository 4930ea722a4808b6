import { useState, type ReactNode } from 'react';
import { classes } from '@/design/controls/style';
import styles from './panel.module.css';

export interface PanelMenuState {
  open: boolean;
  onOpenChange: (open: boolean) => void;
}
interface PanelEntryProps {
  name: string;
  picture: ReactNode;
  isCurrent: boolean;
  onOpen: () => void;
  /** Shown after the name. */
  marks?: ReactNode;
  /** The "⋮" menu, which a right click opens too. */
  children?: ((menu: PanelMenuState) => ReactNode) | undefined;
  className?: string | undefined;
}

/** A row in a panel of the sidebar, with its menu. */
export function PanelEntry(props: PanelEntryProps) {
  const { name, picture, isCurrent, onOpen, marks, className, children: menu } = props;
  const [menuOpen, setMenuOpen] = useState(false);
  return (
    <div
      className={classes(styles.entry, className)}
      data-current={isCurrent || undefined}
      data-menu={menuOpen || undefined}
      onContextMenu={(event) => {
        if (!menu) return;
        event.preventDefault();
        setMenuOpen(true);
      }}
    >
      <button
        type="button"
        className={styles.row}
        title={name}
        aria-current={isCurrent || undefined}
        onClick={onOpen}
      >
        <span className={styles.picture} aria-hidden>
          {picture}
        </span>
        <span className={styles.name}>{name}</span>
        {marks}
      </button>
      {menu?.({ open: menuOpen, onOpenChange: setMenuOpen })}
    </div>
  );
}
