import type { ReactNode } from 'react';
import { KbIcon } from '../kit';
import styles from './file-links.module.css';

interface FilesToggleProps {
  isOpen: boolean;
  onToggle: () => void;
  children: ReactNode;
}
/** Expands or collapses the list of changed files. */
export const FilesToggle = ({ isOpen, onToggle, children }: FilesToggleProps) => (
  <button type="button" className={styles['toggle']} aria-expanded={isOpen} onClick={onToggle}>
    {children}
    <KbIcon name={isOpen ? 'chevron-up' : 'chevron-down'} size={14} />
  </button>
);

/** The name of a changed file, as a link if it can be opened. */
export const FileName = ({ name, open }: { name: string; open: (() => void) | undefined }) =>
  open ? (
    <button type="button" className={styles['link']} onClick={open}>
      {name}
    </button>
  ) : (
    <span className={styles['name']}>{name}</span>
  );
