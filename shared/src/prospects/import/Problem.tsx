import styles from './import.module.css';

/** What went wrong, where it did; nothing while all is well. */
export const Problem = ({ text }: { text: string | undefined }) =>
  text ? (
    <p className={styles.failure} role="alert">
      {text}
    </p>
  ) : null;
