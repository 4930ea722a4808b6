import { ArrowUp } from 'lucide-react';
import styles from './back-buttons.module.css';

interface BackToTopProps {
  visible: boolean;
  /** It stands in the head of the box, where it covers nothing. */
  isInHead?: boolean;
  onPress: () => void;
}

/** Floats over the lower right corner of a positioned box. */
export const OutreachBackToTopButton = ({ visible, isInHead = false, onPress }: BackToTopProps) =>
  visible ? (
    <button
      type="button"
      className={styles.top}
      data-in-head={isInHead || undefined}
      aria-label="回到顶部"
      title="回到顶部"
      onClick={onPress}
    >
      <ArrowUp size={18} aria-hidden />
    </button>
  ) : null;
