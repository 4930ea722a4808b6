import { getFirstCharacter } from '@/design/values/first-character';
import { getAvatarBackgroundColor } from '@/navigation/letter-avatar-color';
import styles from './member.module.css';

/** The initial of a member's name on a colour derived from the name. */
export const MemberAvatar = ({ name }: { name: string }) => (
  <span className={styles.avatar} style={{ backgroundColor: getAvatarBackgroundColor(name) }} aria-hidden>
    {getFirstCharacter(name)}
  </span>
);

/** A member's avatar and name with a second line, for lists. */
export const MemberLine = ({ name, second }: { name: string; second: string }) => (
  <span className={styles.line}>
    <MemberAvatar name={name} />
    <span>
      <b className={styles.text} title={name}>
        {name}
      </b>
      <small className={styles.text} title={second}>
        {second}
      </small>
    </span>
  </span>
);
