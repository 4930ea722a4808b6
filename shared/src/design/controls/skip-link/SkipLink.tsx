import styles from './skip-link.module.css';

/** Lets keyboard users skip a section with many tab stops. Visible only while focused. */
export const SkipLink = ({ text, onSkip }: { text: string; onSkip: () => void }) => (
  <button type="button" className={styles['skip']} data-for-readers="" onClick={onSkip}>
    {text}
  </button>
);
