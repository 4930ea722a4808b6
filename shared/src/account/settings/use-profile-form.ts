import { useState } from 'react';
import { useAuthStore } from '@/core/auth';
import { updateUserInfo } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { changeUserInfo } from '@/navigation/change-user-info';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { isValidImage, pickFiles } from '@/platform/files';
import { isApplied } from '../security/account-access';
import { AVATAR_TYPES, avatarError, changeAvatar, NOT_AN_IMAGE } from './change-avatar';

const showError = (text: string) => showGlobalToast(text, 'error');

/** The form for nickname and picture. Unsaved input stays when the user record is read again. */
export function useProfileForm() {
  const auth = useAuthStore();
  const navigationStore = navigationContext.useStoreApi();
  const saved = useNavigationContext((state) => state.userInfo?.nickname ?? '');
  const [typed, setTyped] = useState<string | null>(null);
  const [isSaving, setSaving] = useState(false);
  const nickname = typed ?? saved;
  const canSave = !isSaving && nickname !== saved;

  return {
    nickname,
    isSaving,
    canSave,
    setNickname: setTyped,
    discardChanges: () => setTyped(null),
    async save(onSaved: () => void) {
      if (!canSave) return;
      setSaving(true);
      const user_id = auth.getState().authData?.userId ?? '';
      const response = await updateUserInfo({ user_id, nickname });
      const isSaved = await isApplied(response, { auth }, (updatedUser) => updatedUser.nickname === nickname);
      if (isSaved) {
        await changeUserInfo(navigationStore, { nickname });
        // Keeps what the user has typed meanwhile.
        setTyped((current) => (current === nickname ? null : current));
        onSaved();
      } else showGlobalErrorNotice(response, { fallback: '保存失败, 请稍后重试' });
      setSaving(false);
    },
    async chooseAvatar() {
      const picked = await pickFiles({ accept: AVATAR_TYPES.join() });
      const file = picked.canceled ? undefined : picked.files[0];
      if (!file) return;
      const error = avatarError(file) ?? ((await isValidImage(file)) ? undefined : NOT_AN_IMAGE);
      if (error) return showError(error);
      if (!auth.getState().authData?.userId) return showError('未登录，无法更新头像');
      setSaving(true);
      const response = await changeAvatar(file, auth);
      if (response.error === undefined) {
        await changeUserInfo(navigationStore, { avatar: response.data });
        showGlobalToast('头像更新成功', 'success');
      } else showGlobalErrorNotice(response, { fallback: '头像更新失败，请稍后重试' });
      setSaving(false);
    },
  };
}
export type ProfileForm = ReturnType<typeof useProfileForm>;
