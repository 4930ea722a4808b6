import { Button } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { Form } from '@/design/screen';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useIsMounted } from '@/platform/use-is-mounted';
import { AvatarButton } from './AvatarButton';
import styles from './settings.module.css';
import type { ProfileForm } from './use-profile-form';

export function ProfileTab({ form, onClose }: { form: ProfileForm; onClose: () => void }) {
  const username = useNavigationContext((state) => state.userInfo?.username);
  const isStillOpen = useIsMounted();
  const cancel = () => {
    form.discardChanges();
    onClose();
  };
  return (
    <Form
      // A delayed save must not close another tab that the user has opened meanwhile.
      onSubmit={() => form.save(() => (isStillOpen() ? onClose() : undefined))}
      buttons={
        <>
          <Button onClick={cancel}>取消</Button>
          <Button type="submit" tone="primary" disabled={!form.canSave}>
            保存
          </Button>
        </>
      }
    >
      <div className={styles.person}>
        <AvatarButton form={form} />
        <dl>
          <dt>ID</dt>
          <dd>{username}</dd>
        </dl>
      </div>
      <GeneralFormField label="昵称">
        <GeneralTextInput value={form.nickname} onChangeText={form.setNickname} placeholder="请输入昵称" />
      </GeneralFormField>
    </Form>
  );
}
