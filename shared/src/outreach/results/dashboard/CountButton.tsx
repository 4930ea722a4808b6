import styles from './dashboard.module.css';

interface CountButtonProps {
  count: number;
  /** What is counted, and where a press leads. */
  label: string;
  onPress: () => void;
}
/** A number in a table, which leads to what it has counted. */
export const CountButton = ({ count, label, onPress }: CountButtonProps) => (
  <button type="button" className={styles.count} aria-label={label} onClick={onPress}>
    {count}
  </button>
);
