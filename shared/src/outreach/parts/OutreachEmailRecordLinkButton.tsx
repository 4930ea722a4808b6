import { ArrowUpRight } from 'lucide-react';
import styles from './mail-marks.module.css';

/** Links to the sent mails. */
export const OutreachEmailRecordLinkButton = ({
  label = '发信记录',
  onPress,
}: {
  label?: string;
  onPress: () => void;
}) => (
  <button type="button" className={styles.link} onClick={onPress}>
    {label}
    <ArrowUpRight size={13} aria-hidden />
  </button>
);
