import { memo } from 'react';
import { formatRelativeOrFullTimestamp, useTimeText } from '@/platform/time';
import styles from './MessageBubble.module.css';
import { textOrEmpty } from '@/platform/read-value';

/** Shows a relative time, later the date; updates itself. */
export const MessageTimestamp = memo(function MessageTimestamp({ at }: { at: string | undefined }) {
  const text = useTimeText(() => formatRelativeOrFullTimestamp(textOrEmpty(at)));
  return text ? <time className={styles.time}>{text}</time> : null;
});
