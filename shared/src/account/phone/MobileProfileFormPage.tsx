import { X } from 'lucide-react';
import { useState } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { ConfirmDialog } from '@/design/controls/modal';
import { useBackHandler } from '@/design/overlay';
import { Form } from '@/design/screen';
import { showGlobalToast } from '@/design/theme';
import { AvatarButton } from '../settings/AvatarButton';
import { useProfileForm } from '../settings/use-profile-form';
import { backToMenu, PhonePage, type PhonePageProps } from './PhonePage';
import styles from './phone-page.module.css';

/** Selects the text, so that typing replaces it. */
const selectText = (field: HTMLElement | null): void => {
  const input = field?.querySelector('input');
  input?.focus();
  input?.select();
};
const onSaved = () => showGlobalToast('保存成功', 'success');

/** The form for nickname and picture. Asks before leaving with unsaved changes. */
export default function MobileProfileFormPage({ navigation }: PhonePageProps) {
  const form = useProfileForm();
  const [isAsking, setAsking] = useState(false);
  const [isLeaving, setLeaving] = useState(false);
  const leave = () => {
    setAsking(false);
    setLeaving(true);
    backToMenu(navigation)();
  };
  const { nickname, canSave, isSaving, setNickname } = form;
  useBackHandler(canSave && !isLeaving, () => setAsking(true));
  const canSubmit = canSave && nickname.trim() !== '';
  return (
    <PhonePage title="个人资料" goBack={() => (canSave ? setAsking(true) : leave())}>
      <Form
        onSubmit={() => (canSubmit ? form.save(onSaved) : undefined)}
        buttons={
          <Button type="submit" tone="primary" className={styles.submit} disabled={!canSubmit}>
            保存
          </Button>
        }
      >
        <div className={styles.person}>
          <AvatarButton form={form} />
        </div>
        <GeneralFormField label="昵称">
          <div ref={selectText} className={styles.nickname}>
            <GeneralTextInput value={nickname} onChangeText={setNickname} placeholder="请输入昵称" />
            {nickname ? (
              <IconButton Icon={X} label="清空" disabled={isSaving} onClick={() => setNickname('')} />
            ) : null}
          </div>
        </GeneralFormField>
      </Form>
      <ConfirmDialog
        visible={isAsking}
        title="确认取消"
        description="您有未保存的更改，确定要取消吗？"
        cancelText="继续编辑"
        confirmText="确定取消"
        onClose={() => setAsking(false)}
        onConfirm={leave}
      />
    </PhonePage>
  );
}
