import { Mail } from 'lucide-react';
import { getFirstCharacter } from '@/design/values/first-character';
import { getAvatarBackgroundColor } from '@/navigation/letter-avatar-color';
import styles from './mailbox.module.css';

/** The first character of a name on a colour derived from it, or a mail icon if the name is empty. */
export const Avatar = ({
  name,
  size,
  color,
  isUnread,
}: {
  name: string;
  size: number;
  color?: string | undefined;
  isUnread?: boolean;
}) => (
  <span
    className={styles.avatar}
    data-unread={isUnread || undefined}
    style={{
      width: size,
      height: size,
      fontSize: size / 2.6,
      backgroundColor: color || getAvatarBackgroundColor(name),
    }}
    aria-hidden
  >
    {getFirstCharacter(name) || <Mail size={size / 2.4} />}
  </span>
);
