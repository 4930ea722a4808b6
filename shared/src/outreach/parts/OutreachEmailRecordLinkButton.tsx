import { ArrowUpRight } from 'lucide-react';
import { useState } from 'react';
import styles from './mail-marks.module.css';

const SECOND_CLICK_MS = 600;

/**
 * Links to the sent mails. It takes the place of the button that has sent a mail, where a second click must not leave the
 * screen.
 */
export function OutreachEmailRecordLinkButton({
  label = '发信记录',
  onPress,
}: {
  label?: string;
  onPress: () => void;
}) {
  const [shownAt] = useState(() => performance.now());
  return (
    <button
      type="button"
      className={styles.link}
      onClick={() => performance.now() - shownAt > SECOND_CLICK_MS && onPress()}
    >
      {label}
      <ArrowUpRight size={13} aria-hidden />
    </button>
  );
}
