import type { CSSProperties } from 'react';
import styles from './contents.module.css';

interface ContentsListProps {
  headings: readonly { level: number; text: string }[];
  /** The index of the current chapter. */
  active: number;
  onPress: (chapter: number) => void;
  /** Font size of the entries, in px. */
  fontSize?: number;
}

/** The table of contents of a text; scrolls within its container. `useContents` provides the current chapter. */
export const ContentsList = ({ headings, active, onPress, fontSize = 13 }: ContentsListProps) => (
  <>
    <h2 className={styles.title}>本页目录</h2>
    <ol className={styles.list} style={{ '--entry-size': `${fontSize}px` } as CSSProperties}>
      {headings.map(({ text, level }, chapter) => (
        // Chapter names are not unique, so the index is the key.
        <li key={chapter}>
          <button
            type="button"
            title={text}
            data-inner={level > 2 || undefined}
            aria-current={chapter === active || undefined}
            onClick={() => onPress(chapter)}
          >
            {text}
          </button>
        </li>
      ))}
    </ol>
  </>
);
