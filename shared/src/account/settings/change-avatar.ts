import {
  generateUniquePath,
  updateUserInfo,
  uploadFile,
  validateFileSize,
  validateFileType,
  type ApiResult,
} from '@/core/http';
import { MAX_AVATAR_MB } from '@/navigation/slices/user';
import { isDone, type AccountAccess } from '../security/account-access';

export const AVATAR_TYPES = ['image/jpeg', 'image/png', 'image/gif', 'image/webp'];
/** Phones do not always say what they hand over. */
const AVATAR_NAMES = /\.(?:jpe?g|png|gif|webp)$/i;

export const NO_AVATAR = '请选择图片文件（JPG、PNG、GIF、WebP）';

/** Why a file cannot become the user's picture. */
export function avatarObstacle(file: File): string | undefined {
  if (!validateFileType(file, AVATAR_TYPES) && !AVATAR_NAMES.test(file.name)) return NO_AVATAR;
  if (!validateFileSize(file, MAX_AVATAR_MB)) return `图片大小不能超过 ${MAX_AVATAR_MB}MB`;
  return undefined;
}

/** Stores the picture and makes it the user's; the record must be read again then. */
export async function changeAvatar(file: File, auth: AccountAccess['auth']): Promise<ApiResult> {
  const user_id = auth.getState().authData?.userId ?? '';
  const path = generateUniquePath(file.name, user_id);
  const options = { cacheControl: '3600', upsert: true };
  const uploaded = await uploadFile({ bucket: 'avatars', path, file, options });
  if (uploaded.error !== undefined) return uploaded;
  const answer = await updateUserInfo({ user_id, avatar: path });
  return (await isDone(answer, { auth }, (now) => now.avatar === path)) ? uploaded : answer;
}
