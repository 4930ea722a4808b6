import type { CSSProperties } from 'react';
import styles from './contents.module.css';

interface ContentsListProps {
  headings: readonly { level: number; text: string }[];
  /** The place of the chapter that is being read. */
  active: number;
  onPress: (chapter: number) => void;
  /** Of an entry's text, in px. */
  fontSize?: number;
}

/** The chapters of a text; it scrolls within the height that it is given. `useContents` knows where the reader is. */
export const ContentsList = ({ headings, active, onPress, fontSize = 13 }: ContentsListProps) => (
  <>
    <h2 className={styles.title}>本页目录</h2>
    <ol className={styles.list} style={{ '--entry-size': `${fontSize}px` } as CSSProperties}>
      {headings.map(({ text, level }, chapter) => (
        // Chapters may share a name, their places differ.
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
