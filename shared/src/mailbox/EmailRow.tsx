import { memo, type CSSProperties } from 'react';
import { getAvatarBackgroundColor } from '@/navigation/letter-avatar-color';
import { formatEmailTimestamp, useTimeText } from '@/platform/time';
import { Avatar } from './Avatar';
import styles from './list.module.css';
import { senderInList } from './sender';
import type { EmailMessage } from './types';

const NO_TEXT = '此邮件没有文字内容，请点击查看更多邮件内容详情。';

interface EmailRowProps {
  mail: EmailMessage;
  isOpen: boolean;
  onOpen: (mail: EmailMessage) => unknown;
  style: CSSProperties;
}

export const EmailRow = memo(function EmailRow({ mail, isOpen, onOpen, style }: EmailRowProps) {
  const sender = senderInList(mail.from, mail.from_email);
  const isUnread = mail.is_seen === false;
  const time = useTimeText(() => formatEmailTimestamp(mail.date));
  return (
    <li className={styles.positioned} style={style}>
      <button
        type="button"
        className={styles.row}
        aria-label={`${isUnread ? '未读，' : ''}${sender}，${mail.subject || '(无主题)'}`}
        aria-current={isOpen || undefined}
        data-unread={isUnread || undefined}
        onClick={() => void onOpen(mail)}
      >
        <Avatar
          name={mail.from ? sender : ''}
          size={48}
          color={mail.from_avatar?.color ?? getAvatarBackgroundColor(sender)}
          isUnread={isUnread}
        />
        <span className={styles.text}>
          <span className={styles.first}>
            <b>{sender}</b>
            {time ? <time>{time}</time> : null}
          </span>
          <span className={styles.subject}>{mail.subject || '(无主题)'}</span>
          <span className={styles.preview}>{mail.preview || NO_TEXT}</span>
        </span>
      </button>
    </li>
  );
});
