import type { ReactNode } from 'react';
import { KbIcon } from '../kit';
import styles from './file-links.module.css';

interface FilesToggleProps {
  isOpen: boolean;
  onToggle: () => void;
  children: ReactNode;
}
/** Shows or hides the changed files below it. */
export const FilesToggle = ({ isOpen, onToggle, children }: FilesToggleProps) => (
  <button type="button" className={styles['toggle']} aria-expanded={isOpen} onClick={onToggle}>
    {children}
    <KbIcon name={isOpen ? 'chevron-up' : 'chevron-down'} size={14} />
  </button>
);

/** A changed file's name; it leads to the file where there is something to read. */
export const FileName = ({ name, open }: { name: string; open: (() => void) | undefined }) =>
  open ? (
    <button type="button" className={styles['link']} onClick={open}>
      {name}
    </button>
  ) : (
    <span className={styles['name']}>{name}</span>
  );
