import { ArrowUp } from 'lucide-react';
import styles from './back-buttons.module.css';

/** Floats over the lower right corner of a positioned box. */
export const OutreachBackToTopButton = ({ visible, onPress }: { visible: boolean; onPress: () => void }) =>
  visible ? (
    <button type="button" className={styles.top} aria-label="回到顶部" title="回到顶部" onClick={onPress}>
      <ArrowUp size={18} aria-hidden />
    </button>
  ) : null;
