import type { CSSProperties } from 'react';
import styles from './thinking-bounce-text.module.css';

const THINKING_STATUS_TEXT = '澜策正在思考...';

/** Animates the letters of the status text while the assistant works. */
export const ThinkingBounceText = () => (
  <div className={styles.line} role="status" aria-label={THINKING_STATUS_TEXT}>
    <span data-for-readers="">{THINKING_STATUS_TEXT}</span>
    {THINKING_STATUS_TEXT.split('').map((letter, index) => (
      // The text is constant, so the index is a stable key.
      <span key={index} aria-hidden style={{ '--at': index } as CSSProperties}>
        {letter}
      </span>
    ))}
  </div>
);
