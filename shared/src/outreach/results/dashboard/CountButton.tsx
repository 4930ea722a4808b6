import styles from './dashboard.module.css';

interface CountButtonProps {
  count: number;
  /** Names what is counted and where the link leads. */
  label: string;
  onPress: () => void;
}
/** A count in a table that links to the counted mails. */
export const CountButton = ({ count, label, onPress }: CountButtonProps) => (
  <button type="button" className={styles.count} aria-label={label} onClick={onPress}>
    {count}
  </button>
);
