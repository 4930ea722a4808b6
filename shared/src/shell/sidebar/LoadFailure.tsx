import { GeneralPressable } from '@/design/controls/pressable';
import styles from './sidebar.module.css';

/** Says that a list could not be read; whatever was known stays below it. */
export const LoadFailure = ({ text, onRetry }: { text: string; onRetry: () => void }) => (
  <div className={styles.failure} role="alert">
    {text}
    <GeneralPressable onPress={onRetry}>重试</GeneralPressable>
  </div>
);
