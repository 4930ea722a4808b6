import { downloadFile } from '@/core/http';
import { currentSession } from '@/core/session/current-session';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { latestRun } from '@/platform/latest-run';
import { isStandaloneSharingRoute } from '@/routing/web-path';
import { getUser } from '../api';
import type { UserSlice } from '../navigation-state';
import type { CreateSlice } from '../slice';

/** The maximum size of the user's picture, for uploading and showing. */
export const MAX_AVATAR_MB = 5;

/** The signed-in user's record and picture. */
export const createUserSlice: CreateSlice<UserSlice> = ({ set, get, isSignedIn, userId }) => {
  const userLoad = latestRun();
  const avatarLoad = latestRun();
  /** The storage path of the picture in `avatarBlobUrl`. */
  let avatarPath = '';

  const showAvatar = (avatarBlobUrl: string | null, path: string) => {
    const old = get().avatarBlobUrl;
    avatarPath = path;
    set({ avatarBlobUrl });
    if (old) URL.revokeObjectURL(old);
  };
  const clearAvatar = () => {
    avatarLoad.cancel();
    showAvatar(null, '');
  };

  async function loadAvatar(path: string): Promise<void> {
    if (path === avatarPath) return;
    const isCurrent = avatarLoad.start();
    const { data, error } = await downloadFile({ bucket: 'avatars', path });
    if (!isCurrent()) return;
    if (error !== undefined) console.error('下载头像失败:', error);
    else if (data.byteLength > MAX_AVATAR_MB * 1024 * 1024) console.error('头像文件过大:', data.byteLength);
    else showAvatar(URL.createObjectURL(new Blob([data])), path);
  }

  return {
    userInfo: null,
    userInfoFailed: false,
    avatarBlobUrl: null,
    setUserInfo: (userInfo) => set({ userInfo }),
    clearAvatarBlobUrl: clearAvatar,

    async refreshUserInfo(withAvatar = true) {
      const id = userId();
      if (!isSignedIn() || !id) return null;
      const isCurrent = userLoad.start();
      const session = currentSession();
      const response = await getUser(id);
      // Signing out ends the request with a 401, which is no news to the user.
      if (!isCurrent() || session.hasEnded || id !== userId()) return null;
      const { status, data, error } = response;
      if (error === undefined) {
        set({ userInfo: data, userInfoFailed: false });
        if (!data.avatar) clearAvatar();
        else if (withAvatar) await loadAvatar(data.avatar);
        return data;
      }
      // Only a 401 ends the session; after other errors the user and the last record stay.
      if (status === 401) {
        if (!isStandaloneSharingRoute()) showGlobalToast('登录状态异常，请重新登录。', 'error');
        return null;
      }
      // The load is retried automatically, so the error is only shown once, or after the user's own retry.
      if (!get().userInfoFailed)
        showGlobalErrorNotice(response, {
          fallback: '获取用户信息失败',
          onRetry: () => {
            set({ userInfoFailed: false });
            void get().refreshUserInfo();
          },
        });
      set({ userInfoFailed: true });
      // The last record may already have a new picture.
      const avatar = get().userInfo?.avatar;
      if (withAvatar && avatar) await loadAvatar(avatar);
      return null;
    },
  };
};
