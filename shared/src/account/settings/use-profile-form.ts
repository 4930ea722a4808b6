import { useState } from 'react';
import { useAuthStore } from '@/core/auth';
import { updateUserInfo } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { changeUserInfo } from '@/navigation/change-user-info';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { isValidImage, pickFiles } from '@/platform/files';
import { isDone } from '../security/account-access';
import { AVATAR_TYPES, avatarObstacle, changeAvatar, NO_AVATAR } from './change-avatar';

const say = (text: string) => showGlobalToast(text, 'error');

/** Nickname and picture. What was typed stays until it is saved or given up, whatever is read meanwhile. */
export function useProfileForm() {
  const auth = useAuthStore();
  const shell = navigationContext.useStoreApi();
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
    dropChanges: () => setTyped(null),
    async save(onSaved: () => void) {
      if (!canSave) return;
      setSaving(true);
      const user_id = auth.getState().authData?.userId ?? '';
      const answer = await updateUserInfo({ user_id, nickname });
      const isSaved = await isDone(answer, { auth }, (now) => now.nickname === nickname);
      if (isSaved) {
        await changeUserInfo(shell, { nickname });
        // Unless somebody has typed on.
        setTyped((now) => (now === nickname ? null : now));
        onSaved();
      } else showGlobalErrorNotice(answer, { fallback: '保存失败, 请稍后重试' });
      setSaving(false);
    },
    async chooseAvatar() {
      const picked = await pickFiles({ accept: AVATAR_TYPES.join() });
      const file = picked.canceled ? undefined : picked.files[0];
      if (!file) return;
      const obstacle = avatarObstacle(file) ?? ((await isValidImage(file)) ? undefined : NO_AVATAR);
      if (obstacle) return say(obstacle);
      if (!auth.getState().authData?.userId) return say('未登录，无法更新头像');
      setSaving(true);
      const answer = await changeAvatar(file, auth);
      if (answer.error === undefined) {
        await shell.getState().refreshUserInfo();
        showGlobalToast('头像更新成功', 'success');
      } else showGlobalErrorNotice(answer, { fallback: '头像更新失败，请稍后重试' });
      setSaving(false);
    },
  };
}
export type ProfileForm = ReturnType<typeof useProfileForm>;
