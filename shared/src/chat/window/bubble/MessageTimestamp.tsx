import { memo } from 'react';
import { formatRelativeOrFullTimestamp, useTimeText } from '@/platform/time';
import styles from './MessageBubble.module.css';
import { textOf } from '@/platform/text-of';

/** "刚刚", "5分钟前", then the date; it keeps itself right. */
export const MessageTimestamp = memo(function MessageTimestamp({ at }: { at: string | undefined }) {
  const text = useTimeText(() => formatRelativeOrFullTimestamp(textOf(at)));
  return text ? <time className={styles.time}>{text}</time> : null;
});
