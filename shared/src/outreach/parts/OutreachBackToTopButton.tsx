import { ArrowUp } from 'lucide-react';
import styles from './back-buttons.module.css';

interface BackToTopProps {
  visible: boolean;
  /** At the top instead, in the box's header, where it covers no content. */
  isInHead?: boolean;
  onPress: () => void;
}

/** Floats in the lower right corner of the nearest positioned ancestor. */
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
