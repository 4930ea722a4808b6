import { memo } from 'react';
import { formatRelativeOrFullTimestamp } from '@/platform/time';
import styles from './MessageBubble.module.css';
import { textOf } from '@/platform/text-of';
import { useMinute } from './use-minute';

/** "刚刚", "5分钟前", then the date; it keeps itself right. */
export const MessageTime = memo(function MessageTime({ at }: { at: string | undefined }) {
  useMinute();
  const text = formatRelativeOrFullTimestamp(textOf(at));
  return text ? <time className={styles.time}>{text}</time> : null;
});
