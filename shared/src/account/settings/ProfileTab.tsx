import { Pencil } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { Form } from '@/design/screen';
import { getFirstCharacter } from '@/design/values/first-character';
import { useNavigationContext } from '@/navigation/navigation-context';
import styles from './settings.module.css';
import type { ProfileForm } from './use-profile-form';

export function ProfileTab({ form }: { form: ProfileForm }) {
  const picture = useNavigationContext((state) => state.avatarBlobUrl);
  const username = useNavigationContext((state) => state.userInfo?.username);
  const { nickname, isSaving } = form;
  return (
    <Form
      onSubmit={form.save}
      buttons={
        <>
          <Button onClick={form.cancel}>取消</Button>
          <Button type="submit" tone="primary" disabled={!form.canSave}>
            保存
          </Button>
        </>
      }
    >
      <div className={styles.person}>
        <button
          type="button"
          className={styles.avatar}
          aria-label="更换头像"
          disabled={isSaving}
          onClick={() => void form.chooseAvatar()}
        >
          {picture ? (
            <img className={styles.face} src={picture} alt="用户头像" />
          ) : (
            <span className={styles.face}>{getFirstCharacter(nickname)}</span>
          )}
          <i className={styles.badge}>
            <Pencil size={13} aria-hidden />
          </i>
        </button>
        <dl>
          <dt>ID</dt>
          <dd>{username}</dd>
        </dl>
      </div>
      <GeneralFormField label="昵称">
        <GeneralTextInput value={nickname} onChangeText={form.setNickname} placeholder="请输入昵称" />
      </GeneralFormField>
    </Form>
  );
}
