import { GeneralPressable } from '../pressable';
import styles from './load-failure.module.css';

interface LoadFailureProps {
  text: string;
  onRetry: () => unknown;
}

/** Says over a list that it could not be read; whatever was known stays below. */
export const LoadFailure = ({ text, onRetry }: LoadFailureProps) => (
  <div className={styles.failure} role="alert">
    {text}
    <GeneralPressable className={styles.retry} onPress={onRetry}>
      重试
    </GeneralPressable>
  </div>
);
