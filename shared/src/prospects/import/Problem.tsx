import styles from './import.module.css';

/** An inline error message; empty without a text. */
export const Problem = ({ text }: { text: string | undefined }) =>
  text ? (
    <p className={styles.failure} role="alert">
      {text}
    </p>
  ) : null;
