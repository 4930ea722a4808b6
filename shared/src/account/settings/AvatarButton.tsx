import { Pencil } from 'lucide-react';
import { getFirstCharacter } from '@/design/values/first-character';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useUserPicture } from '@/navigation/use-user-picture';
import styles from './settings.module.css';
import type { ProfileForm } from './use-profile-form';

/** The user's picture; a press lets the user choose another one. */
export function AvatarButton({ form }: { form: ProfileForm }) {
  const picture = useUserPicture();
  const saved = useNavigationContext((state) => state.userInfo?.nickname);
  return (
    <button
      type="button"
      className={styles.avatar}
      aria-label="更换头像"
      disabled={form.isSaving}
      onClick={() => void form.chooseAvatar()}
    >
      {picture ? (
        <img className={styles.face} {...picture} alt="用户头像" />
      ) : (
        <span className={styles.face}>{getFirstCharacter(form.nickname || saved) || 'U'}</span>
      )}
      <i className={styles.badge}>
        <Pencil size={13} aria-hidden />
      </i>
    </button>
  );
}
