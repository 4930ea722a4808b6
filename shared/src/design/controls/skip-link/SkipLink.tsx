import styles from './skip-link.module.css';

/** Leads the keyboard past a part with many stops. It shows while it has the focus. */
export const SkipLink = ({ text, onSkip }: { text: string; onSkip: () => void }) => (
  <button type="button" className={styles['skip']} data-for-readers="" onClick={onSkip}>
    {text}
  </button>
);
